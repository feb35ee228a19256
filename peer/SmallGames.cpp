#include "peer/SmallGames.h"

#include "engine/core/Clock.h"
#include "peer/GameServer.h"

namespace {

// Each ball hurts the monster, until the next one comes.
Value throwBalls(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at("ACTIVE_DRIVE_MONSTER_THROW_CANNON_BALL_ACKC");
  const Value known = game.answersTo("active_drive_monster_info"),
              now = known["ACTIVE_DRIVE_MONSTER_INFO_ACKC"]["passLevelInfo"];
  const int64_t owned = now["cannonBall"].toInt(), level = now["curLevel"].toInt();
  const Value monster = now["levels"][level - 1];
  const int64_t balls = request["throwType"] == -1 ? owned : monster["throwBallCount"].toInt();
  if (balls == 0 || balls > owned) return {{replies.fields().front().name, {{"resultId", 2}}}};
  const int64_t hurt = now["alreadyHuntMonsterHp"].toInt() + 60 * balls;
  const bool isPassed = hurt >= monster["monsterMaxHp"].toInt(),
             isLast = level == now["totalLevel"].toInt();
  Value& facts = game.facts.at("monster");
  game.purses[game.player()][idOf("Active_Shell")] -= balls;
  facts.merge({{"hurt", isPassed ? 0 : hurt},
               {"level", level + (isPassed && !isLast ? 1 : 0)},
               {"score", reply["rankScore"].toInt() + 2 * balls}});
  reply.merge({{"rankScore", facts["score"]},
               {"cannonBall", owned - balls},
               {"curLevel", facts["level"]},
               {"passLevel", isPassed},
               {"repeatLevel", isPassed && isLast},
               {"addRankScore", 2 * balls},
               {"hurtMonsterHp", 60 * balls},
               {"alreadyHuntMonsterHp", facts["hurt"]},
               {"costCannonBall", balls}});
  return replies;
}

// One after the other; the third is a lucky one.
Value drawStar(GameServer& game, const Value& request, Value replies) {
  constexpr int kLucky = 2, kLuckSeconds = 1800;
  const std::string group = request["groupId"].toText();
  const Value known = game.answersTo("active_star_plate_info"),
              now = known["ACTIVE_STAR_PLATE_INFO_ACKC"]["starPlateGroupInfo"]
                         [request["groupId"].toInt() - 1];
  const int64_t used = now["alreadyLotteryCount"].toInt(), next = used % 6;
  const int64_t luck = next == kLucky ? wallMillis() / 1000 + kLuckSeconds : 0;
  const Value& drawn = now["awardItems"][next]["shopId"];
  game.facts.at("star").set(group, {{"used", used + 1}, {"drawn", drawn}, {"luck", luck}});
  replies.at("ACTIVE_STAR_PLATE_LOTTERY_ACKC")
      .merge({{"alreadyLotteryCount", used + 1},
              {"lotteryShopId", drawn},
              {"luckyPlateExpiredTime", luck}});
  return replies;
}

Value fire(GameServer& game, const Value& request, Value replies) {
  constexpr int kShot = 10, kSplendour = 20;
  for (const auto& [fact, more] :
       {std::pair("fireworks", -kShot), std::pair("splendour", kSplendour)})
    game.facts.set(fact, game.facts[fact].toInt() + more * request["times"].toInt());
  const Value known = game.answersTo("active_revelry_night_info"),
              now = known["ACTIVE_REVELRY_NIGHT_INFO_ACKC"];
  replies.at("ACTIVE_REVELRY_NIGHT_FIRE_ACKC")
      .merge({{"hasFireworks", now["hasFireworks"]}, {"hasPoint", now["hasPoint"]}});
  return replies;
}

}  // namespace

void addSmallGames(GameServer& game) {
  constexpr struct {
    const char* request;
    Value (*play)(GameServer& game, const Value& request, Value replies);
  } kGames[] = {{"active_drive_monster_throw_cannon_ball", throwBalls},
                {"active_star_plate_lottery", drawStar},
                {"active_revelry_night_fire", fire}};
  for (const auto& [request, play] : kGames)
    game.rules[request] = [&game, play = play](const Value& asked, Value replies) {
      return play(game, asked, std::move(replies));
    };
}
