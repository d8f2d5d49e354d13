// The families of requests, one file each.
#pragma once

#include "Request.h"

namespace server {

RequestRows heroRequests();
RequestRows shopRequests();
RequestRows mapRequests();

}
