// The titles that a player can have, and their pictures.
#pragma once

#include <algorithm>
#include <iterator>

#include "module/kelpora/script/data/KelporaDef.h"

struct Title {
  int type;
  const char *name, *skeletonPath, *animation;
  const char* walletFramePath;
};
// The rows fill the fields of Title by position. The first two share a skeleton and differ in the
// animation, so a picture needs both values.
inline constexpr Title kTitles[] = {
    {KelporaDef::TitleType::YHLH, "渊海龙皇", "game/titlename/BYchenghao", "longhuang",
     "game/titlename/sl_k.png"},
    {KelporaDef::TitleType::LXSW, "凛雪狮王", "game/titlename/BYchenghao", "shiwang",
     "game/titlename/sz_k.png"},
    {KelporaDef::TitleType::YHFH, "浴火凤凰", "game/titlename/fenghuangchenghao", "yuhuofenghuang",
     "game/titlename/fh_k.png"},
    {KelporaDef::TitleType::HLDR, "海螺达人", "game/titlename/hailuodaren", "hailuodaren",
     "game/titlename/hl_k.png"},
    {KelporaDef::TitleType::LZDR, "灵珠达人", "game/titlename/lingzhudaren", "linzhudr",
     "game/titlename/lz_k.png"}};

inline const Title* titleOf(int type) {  // null if the player has none
  // Compares the type field of each row; the first match wins. A type without a row also gives
  // null. The result points into the constant table, so it stays valid and must not be deleted.
  const auto title = std::ranges::find(kTitles, type, &Title::type);
  return title == std::end(kTitles) ? nullptr : title;
}
