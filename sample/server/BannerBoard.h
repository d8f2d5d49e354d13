#pragma once

#include "net/Banners.h"

#include <string>

namespace server {

// What is advertised now, at both servers; the pictures lie below the address.
std::vector<ST_Banner> bannerBoard(const std::string& address);

}
