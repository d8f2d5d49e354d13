// A battle may have brought a travelling shop to the town: the map and the stage screen tell it once.
#pragma once

class AbsLayer;

void showShopNotice(AbsLayer& screen); // nothing when there is no news
