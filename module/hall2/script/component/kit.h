// Includes most of what a screen of the lobby needs. docs/kit.md lists the functions, and
// docs/screens.md explains how to add a screen.
#pragma once

#include <algorithm>
#include <tuple>

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/ui/Widgets.h"
#include "host/Host.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/component/Grows.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/data/Awards.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/public/script/component/Arrows.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/component/PageBar.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/component/Rules.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"
