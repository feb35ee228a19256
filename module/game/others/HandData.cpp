/*
 * Looks up players, resets the fields of a hand or round, and turns XML from the server into
 * records. The lookups go through the virtual getPlayerList(), so a game that overrides it needs
 * no lookup of its own. resetRound() and resetGame() clear different wait reasons and mostly
 * different fields, so neither replaces the other.
 */
#include "module/game/others/HandData.h"

#include <cstdlib>

#include "engine/core/Text.h"
#include "engine/file/Xml.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/util/Util.h"

const PlayerInfo* HandData::getPlayerByUid(int64_t userId) const {
  for (const PlayerInfo* player : getPlayerList())
    if (player->userId == userId) return player;
  return nullptr;
}

int HandData::getSeatByPlayerId(int64_t userId) const {
  const PlayerInfo* player = getPlayerByUid(userId);
  return player ? player->seatNumber : -1;
}

void HandData::resetRound() {
  handStartedAt = firstHandStartedAt = 0;
  ruleNote.clear();
  ownHandResult = Draw;
  isRoundBeginning = true;
  for (const auto reason : {MatchWaits::Addon, MatchWaits::AddonSelect, MatchWaits::Relive})
    waitReasons.set(reason, false);
}

void HandData::resetGame() {
  isNextHandFirst = true;
  currentOperaterSeat = -1;
  currentOperaterTime = 0;
  ownHandResult = Draw;
  roundPeakAwards.clear();
  for (const auto reason :
       {MatchWaits::Peak, MatchWaits::Bye, MatchWaits::Record, MatchWaits::Location})
    waitReasons.set(reason, false);
}

void HandData::setErrExit(std::string reason) {
  earlyEndReason = std::move(reason);
  waitReasons.set(MatchWaits::MatchError);
  isInWaitState = true;
}

// There is no warning while the player sees his award: the match is over for him.
void HandData::countDownTime() {
  if (secondsLeft <= 0 || waitReasons.has(MatchWaits::Award)) return;
  --secondsLeft;
  // A difference of one second is enough, so a warning isn't missed if secondsLeft skips the exact
  // value. With 90, it comes as soon as 91, 90 or 89 is reached, and the text says 1 minute and 30
  // seconds.
  if (warningSecondsLeft <= 0 || std::abs(secondsLeft - warningSecondsLeft) > 1) return;
  const int minutes = warningSecondsLeft / 60, seconds = warningSecondsLeft % 60;
  // The 0 keeps the warning from being repeated in the next second.
  warningSecondsLeft = 0;
  newTip("比赛限定时间剩余" + (minutes ? textf("%d分钟", minutes) : "") +
         (seconds ? textf("%d秒", seconds) : "") + "，请注意抓紧时间");
}

void HandData::updateMyPeakAwards(std::string_view xml) {
  const Value award = waitReasons.hasView(MATCH_VIEW_PEAK) ? xmlAttributes(xml) : Value();
  if (!award) return;
  roundPeakAwards.push_back(
      {{"id", award["DataID"]},
       {"count", award["Count"]},
       {"measure", award["measure"]},
       {"name", replaceAll(award["name"].toText(), "金币", util().getGoldDes())}});
}

void HandData::updateSpinAndGoInfo(std::string_view xml) {
  // Without attributes, the earlier info stays.
  if (const Value attributes = xmlAttributes(xml))
    spinAndGoInfo = {{"id_", attributes["id"]},
                     {"delay_", attributes["delay"]},
                     {"schemeID_", attributes["SchemeID"]}};
}
