// The player drives monsters away with cannon balls, one after the other.
#include <array>

#include "engine/layout/Skeleton.h"
#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/MonsterPopups.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/public/script/utils/Random.h"

namespace {

// 1.5万, rounded down. An exact multiple is 1万, a little more is 1.0万.
std::string roundedCountText(int64_t count) {
  // For 15,999 the first number is 15,999 / 10,000 = 1 and the second is 15 % 10 = 5, which gives
  // 1.5万. For 10,400 they are 1 and 0, which gives 1.0万.
  if (count < 10'000 || count % 10'000 == 0) return amountText(count, kNoDecimalsAmountStyle);
  return textf("%d.%d万", int(count / 10'000), int(count / 1000 % 10));
}

// After throwing all balls, or if the monster is beaten, the result is shown in a window. After
// other throws it is a line on the page.
bool isShownInWindow(const Value& result) {
  // This looks at the throw type in the reply, not at throwsAll_, because the player can switch
  // that while the throw is still being shown.
  return result["passLevel"].toBool() || result["throwType"] == -1;
}

// A throw changes the record first and the picture later. throwBalls() sends the request,
// playThrow() shows the explosions, and showResult() then brings the monsters, life bar and mood
// in line with the record.
class DriverMonster : public RevealPage {
 public:
  DriverMonster()
      : RevealPage({"hall2/res/Activity/new/DriveMonster/activityScene/driveMonster.csb",
                    "active_drive_monster_info"}) {}

 private:
  // Returned: it was beaten, but the level is repeated.
  enum Mood { Fresh, Hurt, Weakened, Returned };

  // Runs again after a reload, so it also passes the new data to popups that are open at that
  // moment.
  void show(const Value& info) override {
    const bool canGetBalls = info["cannonBallGetOpen"].toBool();
    showPeriod("Text_time");
    setEntryRedDot(false);
    setText("Text_cur_boom_num", info["passLevelInfo"]["cannonBall"].toText("0"));
    setShown("Button_getCannon", canGetBalls);
    setShown("Panel_getCannon_tip", !canGetBalls);
    click("Button_rule", SoundCue::Open, [minRankScore = info["rankInfo"]["rankLimit"].toInt()] {
      showActivityRules("driveMonster", minRankScore);
    });
    // The record is read at the tap, so the popup gets the current ranking and not the one from
    // when the handler was set.
    click("Button_rank", SoundCue::Open,
          [this] { hall().open("showMonsterRank", currentInfo()["rankInfo"]); });
    click("Button_getCannon", SoundCue::Open, [this] {
      if (auto* popup = dynamic_cast<GetCannon*>(
              hall().open("showGetCannon", currentInfo()["cannonBallGetInfo"])))
        observe(popup->claimed, [this] { reload(); });
    });
    click("Button_boom", SoundCue::Click, [this] { throwBalls(); });
    if (auto* popup = hall().getView<GetCannon>("GetCannon"))
      popup->showView(info["cannonBallGetInfo"]);
    if (auto* popup = hall().getView<MonsterRank>("MonsterRank")) popup->setMsg(info["rankInfo"]);
    // The null pointer means that the monsters were not set up yet. A second setup would undo the
    // rotated order and could store positions of nodes that are still moving.
    if (!monsters_[0]) setUpMonsters();
    // During a throw the old life and mood stay visible. showResult() refreshes them when it ends.
    if (!isAnimating()) showLevel();
  }

  // --- The monsters: the last beaten one, the current one in the middle, and the next ones ---
  void setUpMonsters() {
    for (size_t i = 0; i < monsters_.size(); ++i) {
      monsters_[i] = &part("Panel_monster" + std::to_string(i + 1));
      // The starting positions become four fixed places. Later the nodes move from place to place,
      // but these values stay.
      monsterPositions_[i] = monsters_[i]->getPosition();
    }
    // At level 1 no monster has been beaten yet, so the left one gets no mark.
    markBeaten(0, levelNumber() != 1);
    startTalking();
    for (const bool throwsAll : {false, true}) {
      auto& throwButton = part<Button>(throwsAll ? "Text_throw10" : "Text_throw1");
      throwButton.setActsWhenPressed(true);
      throwButton.onClick = [this, throwsAll] { setThrowsAll(throwsAll); };
    }
    setThrowsAll(false);
  }
  void setThrowsAll(bool throwsAll) {
    throwsAll_ = throwsAll;
    setButtonColor(part<Button>("Text_throw1"),
                   throwsAll ? ButtonColor::Blue : ButtonColor::Yellow);
    setButtonColor(part<Button>("Text_throw10"),
                   throwsAll ? ButtonColor::Yellow : ButtonColor::Blue);
  }
  // The index is a place in monsters_, not a panel number. After a rotation the two differ.
  void markBeaten(size_t monsterIndex, bool isBeaten) {
    Row(*monsters_[monsterIndex], monsterIndex).setShown("Image_haveRun", isBeaten);
  }
  void showNextMonster() {
    // The order A B C D becomes B C D A: the beaten monster goes to the left place, the next one
    // to the middle, and the old left one to the end of the array.
    std::ranges::rotate(monsters_, monsters_.begin() + 1);
    for (size_t i = 0; i < monsters_.size(); ++i) {
      // An unfinished move would otherwise compete with the new one for the same node.
      monsters_[i]->stopAllActions();
      if (i < 3)
        monsters_[i]->runAction(
            together(moveTo(1, monsterPositions_[i]), scaleTo(1, i == 1 ? 1 : 0.8f)));
    }
    // The old left monster slides further left and is then put at the right end, to be used again
    // as an upcoming one. Its mark is removed there, and the new level appears only after this
    // move.
    monsters_[3]->runAction(
        sequence(moveBy(1, {-250, 0}), place(monsterPositions_[3]), call([this] {
                   markBeaten(3, false);
                   showLevel();
                 })));
    startTalking();
  }

  // Called again for each new monster. The old loop is stopped by its tag, or two loops would
  // change the same speech bubble.
  void startTalking() {
    constexpr int kTalkTag = 8;
    stopActionByTag(kTalkTag);
    setShown("Image_chat", false);
    // The first phrase comes after 8 seconds. It stays for 6, so the bubble is hidden for 2
    // seconds before the next one.
    runAction(
        repeatForever(sequence(wait(8), call([this] {
                                 setText("Text_chat", randomPhrase());
                                 part("Image_chat").runAction(sequence(::show(), wait(6), hide()));
                               }))),
        kTalkTag);
  }
  const char* randomPhrase() const {
    static const std::vector<const char*> kPhrases[] = {
        {"来啊！快来打我呀!", "怎么？你不会怕我了吧!", "再不打，黄花菜都凉了~",
         "快点吧，我等到花儿都谢了~"},
        {"敢打我，小心我咬你！", "你怎么又欺负人家~", "再打我，就要生气啦！",
         "又是你，我要暴走啦~"},
        {"我不行了，扶扶我！", "你不会趁我病拿我命吧！", "还是躺着比较舒服~", "你真棒，再接再厉！",
         "啊！你怎么老打我！"},
        {"我可是打不死的小强！", "想赢我，还早着很呢！", "别犹豫，快出手啊~",
         "快点吧，我等到花儿都谢了~"}};
    // The mood is used as an index, so the lists must stay in the order of the Mood values, with
    // one list for each.
    const auto& phrases = kPhrases[mood_];
    return phrases[randomBetween<size_t>(0, phrases.size() - 1)];
  }

  // --- The level ---
  int64_t levelNumber() const { return currentInfo()["passLevelInfo"]["curLevel"].toInt(); }
  const Value& levelRecord(int64_t number) const {
    // Levels count from 1 but the list starts at 0, so level 3 is found at index 2.
    return currentInfo()["passLevelInfo"]["levels"][number - 1];
  }

  void showLevel() {
    const Value &levelInfo = currentInfo()["passLevelInfo"],
                &currentLevel = levelRecord(levelNumber());
    // The record stores the damage done, not the life left. Damage above the maximum counts as no
    // life left.
    const int64_t maxLife = currentLevel["monsterMaxHp"].toInt(),
                  lifeLeft =
                      std::max<int64_t>(0, maxLife - levelInfo["alreadyHuntMonsterHp"].toInt());
    setText("Text_title", "关卡：" + levelInfo["curLevel"].toText() + "/" +
                              levelInfo["totalLevel"].toText() + monsterName(levelNumber()));
    setText("Text_throw1", "投" + currentLevel["throwBallCount"].toText() + "次");
    fillPanel("Panel_awards", "Panel_item", itemsOf(currentLevel), showItem, 6);
    showLife(lifeLeft, maxLife);
    // With a maximum of 1000, 600 left is Hurt and 400 left is Weakened, since 800 < 1000. Exactly
    // 500 is still Hurt. At full life, repeatLevel decides between Returned and Fresh.
    mood_ = lifeLeft == maxLife      ? levelInfo["repeatLevel"].toBool() ? Returned : Fresh
            : 2 * lifeLeft < maxLife ? Weakened
                                     : Hurt;
    for (size_t i = 0; i < monsters_.size(); ++i) {
      const Row row(*monsters_[i], i);
      // Monsters change places, so grey and the wound pictures are set anew for all four.
      // Otherwise a monster would keep the look of its former place.
      for (const char* picture : {"Image_monster", "Image_bottom"})
        row.part(picture).setGrey(i != 1);
      row.setShown("Image_vertigo", i == 1 && mood_ == Hurt);
      row.setShown("Image_blood", i == 1 && mood_ == Weakened);
    }
  }
  void showLife(int64_t lifeLeft, int64_t maxLife) {
    setText("Text_per", std::to_string(lifeLeft) + "/" + std::to_string(maxLife));
    // A maximum of 0 gives an empty bar instead of a division by zero.
    part<LoadingBar>("LoadingBar")
        .setPercent(maxLife > 0 ? 100 * float(lifeLeft) / float(maxLife) : 0);
  }

  // --- Throwing. The displayed monster changes only after the last explosion ---
  void throwBalls() {
    // Taps are not blocked during a throw (see blocksTaps below), so this check is what stops a
    // second request.
    if (isAnimating()) return newTip("点击太快");
    requestAndReveal("active_drive_monster_throw_cannon_ball", {{"throwType", throwsAll_ ? -1 : 0}},
                     {.playAndGetSeconds = [this](const Value& reply) { return playThrow(reply); },
                      .applyChange =
                          [](Value& info, const Value& reply) {
                            // Just these fields are taken from the reply. The list of levels stays
                            // as it was loaded.
                            copyFields(
                                info.at("passLevelInfo"), reply,
                                {"cannonBall", "curLevel", "alreadyHuntMonsterHp", "repeatLevel"});
                            info.at("rankInfo").set("rankScore", reply["rankScore"]);
                          },
                      .onEnded = [this](const Value& reply) { showResult(reply); },
                      .showPrizes =
                          [page = AliveCheck(this)](const Value& reply) {
                            // This may run after the page was closed. The window opens in either
                            // case, but the line on the page cannot be shown then, so those prizes
                            // go to the reward list.
                            if (isShownInWindow(reply))
                              return void(hall().open("showMonsterAward", reply));
                            const Value prizes = wonItems(reply);
                            if (!page.isAlive() && !prizes.empty()) hall().show_RewardList(prizes);
                          },
                      .blocksTaps = false});
  }
  // Returns how long the throw is shown: two explosions that beat the monster take 2 + 0.5
  // seconds.
  double playThrow(const Value& reply) {
    constexpr double kFallSeconds = 0.5;  // of a beaten monster
    // One each second.
    const int explosionCount =
        int(std::clamp<int64_t>((reply["costCannonBall"].toInt() + 9) / 10, 1, 3));
    runAction(repeat(sequence(call([this] { playExplosion(); }), wait(1)), explosionCount));
    if (!reply["passLevel"].toBool()) return explosionCount;
    // The record already has the next level, unless the same one is repeated.
    const int64_t beatenLevel = levelNumber() - (reply["repeatLevel"].toBool() ? 0 : 1);
    // Empties the bar when the explosions are over. The maximum is that of the beaten level,
    // because the current record would give the life of the next monster.
    performWithDelay(
        [this, maxLife = levelRecord(beatenLevel)["monsterMaxHp"].toInt()] {
          showLife(0, maxLife);
        },
        explosionCount);
    return explosionCount + kFallSeconds;
  }
  void playExplosion() {
    auto& ball = part("Panel_sea").addChild(make<Skeleton>("Activity/new/DriveMonster/zdggs"), 5);
    ball.setPosition(monsterPositions_[1]);
    // The skeleton removes itself at its end, so explosions do not pile up in the panel.
    ball.on(Skeleton::Event::End, [&ball](const std::string&) { ball.removeFromParent(); });
    ball.play("zdggs", Skeleton::Play::Once);
  }
  void showResult(const Value& reply) {
    const bool isLevelPassed = reply["passLevel"].toBool();
    flash("Text_add_score", "+" + reply["addRankScore"].toText("0") + "积分");
    flash("hurt_txt", "-" + reply["hurtMonsterHp"].toText("0"));
    // Results for the window are left to showPrizes, so that the gains do not appear twice.
    if (!isShownInWindow(reply)) showGains(itemsOf(reply));
    if (!isLevelPassed) return showLevel();
    // Must come before the rotation, while the beaten monster is still at index 1.
    // showNextMonster() calls showLevel() itself when its move ends.
    markBeaten(1, true);
    showNextMonster();  // the next throw may begin during this animation
  }
  void flash(const char* labelName, const std::string& text) {
    setText(labelName, text);
    // A hide() left over from the previous throw would cut the new text short.
    part(labelName).stopAllActions();
    part(labelName).runAction(sequence(::show(), scaleTo(0, 0.4f), scaleTo(0.1, 1.2f),
                                       scaleTo(0.1, 1), wait(0.5), hide()));
  }
  void showGains(const Value& items) {
    std::string gainsText;
    // The first item gets the opening word and later ones a comma: 15,000 of A and 28,000 of B
    // read 获得1.5万A,2.8万B.
    for (const Value& item : items)
      gainsText += (gainsText.empty() ? "获得" : ",") + roundedCountText(item["value"].toInt()) +
                   itemName(int(item["growId"].toInt()));
    if (gainsText.empty()) return;
    setText("award_txt", gainsText, 530);
    part("Image_award_bg").stopAllActions();
    part("Image_award_bg").runAction(sequence(::show(), wait(2), hide()));
  }

  std::array<Node*, 4> monsters_{};  // from left to right; the last one is outside the picture
  std::array<Vec2, 4> monsterPositions_;
  // Set by showLevel() and read when the next phrase is chosen.
  Mood mood_ = Fresh;
  bool throwsAll_ = false;
};

}  // namespace

REGISTER_ACTIVITY(52, DriverMonster, "炸怪兽");
