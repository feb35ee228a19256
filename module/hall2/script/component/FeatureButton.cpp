/*
 * Connects lobby buttons with features, each known by a string key. The key leads to a switch that
 * decides about visibility, to a red dot, and to a feature row with the window to open and the
 * usual animation. bindFeature() sets the initial state and then follows changes of the switches,
 * the red dots and the player's data. bindBar() does this for a row of buttons and closes the gaps
 * that hidden ones leave.
 */
#include "module/hall2/script/component/FeatureButton.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "engine/layout/Skeleton.h"
#include "engine/ui/Control.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr std::string_view kExchangeKey = "btnExchangeCenter", kFirstChargeKey = "btnOneCharge";
constexpr Vec2 kDotOffset{-10, -10};  // from the upper right corner

// These belong to the fishing game and are hidden elsewhere.
bool isHiddenInThisGame(std::string_view key) {
  constexpr std::string_view kFishingKeys[] = {"btnSeaTask", "btnBatteryGift", "btnShareFriends"};
  return std::ranges::find(kFishingKeys, key) != std::end(kFishingKeys) && !GamesData::isFishing();
}

// Whether the button has a red dot. The exchange centre has one if the player has enough gold and
// hasn't opened it today.
bool hasRedDot(std::string_view key) {
  constexpr int64_t kMinGold = 3000;
  // Until the centre is opened today, gold alone decides: 2999 gives no dot, 3000 does. After that
  // the general state below applies, as for the other features.
  if (key == kExchangeKey && redManager().isUnseenToday(key))
    return data().player.count(Grow::GOLD) >= kMinGold;
  return redManager().getRedStateWithKey(key);
}

// Returns {skeleton, animation}. Some features have other animations at times.
Value animationOf(std::string_view key) {
  const Value& player = data().player.getPlayer();
  // The order sets the priority. A period card on offer replaces the animation of the first
  // charge, even while the countdown of the first gift is running.
  if (const PeriodCard* card = periodCardOnOffer(); card && key == kFirstChargeKey)
    return Value::list({"spine/DT_UIdonghua", card->animation});
  if (key == kFirstChargeKey &&
      player["firstGift"]["countdownEndTime"].toInt() > VQTimeUtil::getCurrentServerTime())
    return Value::list({"spine/xssc", "XSSC"});
  if (key == "btnDayTreasure" && player["dailyTreasureIcon"] == 1)
    return Value::list({"spine/DT_UIdonghua", "DT_MRBZ"});
  if (key == "btnNewPlayerAct" && player["noviceActivePeriod"].toBool())
    return Value::list({"spine/xsczan", "xsczan"});
  const Value& feature = redManager().featureRow(key);
  const Value topicAnimation =
      feature.has("topic") ? TopicData::getButtonAnimation(EventTopic(feature["topic"].toInt()))
                           : Value();
  // A topic may have no animation of its own at the moment; then the feature's fixed one is used.
  return topicAnimation ? topicAnimation : feature["figure"];
}

// Shows the animation instead of the button's picture, if the file exists.
void showAnimation(Node& button, std::string_view key) {
  // The tag finds the current animation whatever it is, and the node's name tells which one it is.
  constexpr int kAnimationTag = 7305;
  const Value animation = animationOf(key);
  const std::string skeletonPath = data().channelData.getHallBtnAnimPath() + animation[0].toText(),
                    animationName = animation[1].toText();
  // Leaves the button as it is: with its picture, or with the animation it already shows.
  if (animationName.empty() || !files().exists(skeletonPath + ".skeleton")) return;
  if (Node* previousAnimation = button.getChildByTag(kAnimationTag)) {
    // Player records can arrive often, and a running animation must not start again each time.
    if (previousAnimation->getName() == animationName) return;
    previousAnimation->removeFromParent();
  }
  auto& skeleton = button.addChild(make<Skeleton>(skeletonPath), -1, animationName);
  const Size size = button.getContentSize();
  skeleton.setTag(kAnimationTag);
  skeleton.setPosition(size.width / 2, size.height / 2);
  skeleton.play(animationName, Skeleton::Play::Loop);
  // Opacity 0 hides the button's own picture. The animation is a child of the button and would
  // vanish too if the opacity were passed on to children.
  button.setCascadeOpacity(false);
  button.setOpacity(0);
}

void openFeature(std::string_view key) {
  const Value& feature = redManager().featureRow(key);
  if (!feature["quiet"].toBool()) playCue(SoundCue::Open);
  // Takes the key off the features not seen today, on which the exchange centre's dot for enough
  // gold depends.
  redManager().markSeen(key);
  std::string windowName = feature["open"].toText();
  // The same condition as in animationOf(), so the button opens the window of the card that its
  // animation advertises.
  if (const PeriodCard* card = periodCardOnOffer(); card && key == kFirstChargeKey)
    windowName = card->windowName;
  if (!windowName.empty()) hall().open(windowName);
}

}  // namespace

const PeriodCard* periodCardOnOffer() {
  // Static, because callers get pointers to these cards and use them after the return. If both
  // cards are on offer, the week card wins.
  static constexpr PeriodCard kWeekCard{"周卡", "showWeekCard", "DT_CZZK"},
      kHalfMonthCard{"半月卡", "showHalfMonth", "DT_CZBYK"};
  if (ShopData::isOneYuan()) return &kWeekCard;
  return ShopData::isHalfMonth() ? &kHalfMonthCard : nullptr;
}

void bindFeature(Node& button, std::string_view key) {
  // Returns before anything is connected, so a later change of the switch can't show the button
  // again.
  if (isHiddenInThisGame(key)) return button.setVisible(false);
  // Serves as the handler for both signals, which report the changed key, and is called directly
  // with the button's own key to force an update. The key is copied into a string, because the
  // view may not outlive this call.
  const auto refresh = [&button, key = std::string(key)](std::string_view changedKey) {
    if (changedKey != key) return;
    const Value& dotStyle = redManager().featureRow(key)["dot"];
    const Vec2 extraOffset{float(dotStyle["x"].toDouble()), float(dotStyle["y"].toDouble())};
    button.setVisible(data().switches.isOn(key));
    setRedDot(button, hasRedDot(key), kDotOffset + extraOffset,
              dotStyle["picture"].toText(kRedDotPicture));
  };
  refresh(key);
  data().switches.changed.connect(&button, refresh);
  redManager().changed.connect(&button, refresh);
  showAnimation(button, key);
  data().player.changed.connect(&button, [&button, refresh, key = std::string(key)](int growId) {
    // Gold matters just to the exchange centre's dot, while a change of KVOR_GUN_LV updates any
    // bound button.
    if ((growId == Grow::GOLD && key == kExchangeKey) || growId == Grow::KVOR_GUN_LV) refresh(key);
    if (growId == PlayerStore::kPlayerRecord) showAnimation(button, key);
  });
  onTap(button, [key = std::string(key)] { openFeature(key); });
}

// The positions in the layout serve as slots, filled from the first one in the order of `buttons`.
// If the second of three buttons is hidden, the third moves into the second slot. The list must
// therefore follow the order on the screen.
void bindBar(Node& bar, const std::vector<BarButton>& buttons,
             std::function<void(size_t visibleCount)> onArranged) {
  std::vector<Node*> buttonNodes;
  std::vector<Vec2> slots;
  for (const auto& [nodeName, featureKey] : buttons) {
    buttonNodes.push_back(&bar.child(nodeName));
    // Recorded before anything is moved, so the original places remain known when a hidden button
    // returns.
    slots.push_back(buttonNodes.back()->getPosition());
    if (*featureKey) bindFeature(*buttonNodes.back(), featureKey);
  }
  const auto arrange = [buttonNodes, slots, onArranged = std::move(onArranged)] {
    size_t visibleCount = 0;
    // Assigns the slots afresh on each run. A hidden button takes none and gets its place back
    // once it is visible.
    for (Node* button : buttonNodes)
      if (button->isVisible()) button->setPosition(slots[visibleCount++]);
    callIfSet(onArranged, visibleCount);
  };
  arrange();
  // The buttons are connected before, so their visibility is already up to date.
  data().switches.changed.connect(&bar, [arrange](std::string_view) { arrange(); });
}
