#include "ui/NodeTools.h"

#include "AbsScene.h"
#include "manager/LayoutManager.h"
#include "ui/CustomActionButton.h"
