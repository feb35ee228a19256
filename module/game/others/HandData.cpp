#include "module/game/others/HandData.h"

#include "engine/core/Text.h"
#include "engine/file/Xml.h"
#include "module/sdk/util/Util.h"

const PlayerInfo* HandData::getPlayerByUid(int64_t userId) const {
  for (const PlayerInfo* player : getPlayerList())
    if (player->userId == userId) return player;
  return nullptr;
}

int HandData::getSeatByPlayerId(int64_t userId) const {
  const PlayerInfo* player = getPlayerByUid(userId);
  return player ? player->seat : -1;
}

void HandData::resetRound() {
  handTime = firstHandTime = 0;
  ruleNote.clear();
  selfWin = Draw;
  roundBegin = true;
  for (const auto wait : {MatchWaits::Addon, MatchWaits::AddonSelect, MatchWaits::Relive})
    waits.set(wait, false);
}

void HandData::resetGame() {
  firstHand = true;
  currentOperaterSeat = -1;
  currentOperaterTime = 0;
  selfWin = Draw;
  roundPeakAwards.clear();
  for (const auto wait : {MatchWaits::Peak, MatchWaits::Bye, MatchWaits::Record, MatchWaits::Lbs})
    waits.set(wait, false);
}

void HandData::setErrExit(std::string reason) {
  errExitTips = std::move(reason);
  waits.set(MatchWaits::MatchError);
  isInWaitState = true;
}

void HandData::updateMyPeakAwards(std::string_view xml) {
  const Value award = waits.hasView(MATCH_VIEW_PEAK) ? xmlAttributes(xml) : Value();
  if (!award) return;
  roundPeakAwards.push_back(
      {{"id", award["DataID"]},
       {"count", award["Count"]},
       {"measure", award["measure"]},
       {"name", replaceAll(award["name"].toText(), "金币", util().getGoldDes())}});
}

void HandData::updateSpinAndGoInfo(std::string_view xml) {
  if (const Value attributes = xmlAttributes(xml))
    spinAndGoInfo = {{"id_", attributes["id"]},
                     {"delay_", attributes["delay"]},
                     {"schemeID_", attributes["SchemeID"]}};
}
