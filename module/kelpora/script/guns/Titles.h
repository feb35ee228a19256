// The titles that a player can have, and how each is shown.
#pragma once

#include "module/kelpora/script/def/KelporaDef.h"

struct Title {
  int type;
  const char *name, *figure, *movement;
};
inline constexpr Title kTitles[] = {
    {KelporaDef::TitleType::YHLH, "渊海龙皇", "game/titlename/BYchenghao", "longhuang"},
    {KelporaDef::TitleType::LXSW, "凛雪狮王", "game/titlename/BYchenghao", "shiwang"},
    {KelporaDef::TitleType::HLDR, "海螺达人", "game/titlename/hailuodaren", "hailuodaren"},
    {KelporaDef::TitleType::YHFH, "浴火凤凰", "game/titlename/fenghuangchenghao", "yuhuofenghuang"},
    {KelporaDef::TitleType::LZDR, "灵珠达人", "game/titlename/lingzhudaren", "linzhudr"}};
