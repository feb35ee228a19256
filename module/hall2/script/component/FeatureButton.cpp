#include "module/hall2/script/component/FeatureButton.h"

#include <algorithm>

#include "engine/anim/Skeleton.h"
#include "engine/file/Files.h"
#include "engine/ui/Control.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr std::string_view kExchangeKey = "btnExchangeCenter", kFirstChargeKey = "btnOneCharge";
constexpr Vec2 kDotOffset{-10, -10};  // from the upper right corner

// These belong to the fishing game and are hidden elsewhere.
bool isHiddenHere(std::string_view key) {
  constexpr std::string_view kFishingKeys[] = {"btnSeaTask", "btnBatteryGift", "btnShareFriends"};
  return std::ranges::find(kFishingKeys, key) != std::end(kFishingKeys) && !GamesData::isFishing();
}

// Whether the button has a red dot. The exchange centre has one if the player has enough gold and
// hasn't opened it today.
bool hasRedDot(std::string_view key) {
  constexpr int64_t kMinGold = 3000;
  if (key == kExchangeKey && redManager().isNewToday(key))
    return data().player.grow(Grow::GOLD) >= kMinGold;
  return redManager().getRedStateWithKey(key);
}

// Returns {skeleton, animation}. Some features have other animations at times.
Value animationOf(std::string_view key) {
  const Value& player = data().player.getPlayer();
  if (const CardOffer* card = getCardOffer(); card && key == kFirstChargeKey)
    return Value::list({"spine/DT_UIdonghua", card->animation});
  if (key == kFirstChargeKey &&
      player["firstGift"]["countdownEndTime"].toInt() > VQTimeUtil::getCurrentServerTime())
    return Value::list({"spine/xssc", "XSSC"});
  if (key == "btnDayTreasure" && player["dailyTreasureIcon"] == 1)
    return Value::list({"spine/DT_UIdonghua", "DT_MRBZ"});
  if (key == "btnNewPlayerAct" && player["noviceActivePeriod"].toBool())
    return Value::list({"spine/xsczan", "xsczan"});
  const Value& feature = redManager().feature(key);
  const Value topicAnimation =
      feature.has("topic") ? TopicData::getFigure(Topic(feature["topic"].toInt())) : Value();
  return topicAnimation ? topicAnimation : feature["figure"];
}

// Shows the animation instead of the button's picture, if the file exists.
void showAnimation(Node& button, std::string_view key) {
  constexpr int kAnimationTag = 7305;
  const Value animation = animationOf(key);
  const std::string skeletonPath = data().channelData.getHallBtnAnimPath() + animation[0].toText(),
                    animationName = animation[1].toText();
  if (animationName.empty() || !files().exists(skeletonPath + ".skeleton")) return;
  if (Node* previous = button.getChildByTag(kAnimationTag)) {
    if (previous->getName() == animationName) return;
    previous->removeFromParent();
  }
  auto& skeleton = button.addChild(make<Skeleton>(skeletonPath), -1, animationName);
  const Size size = button.getContentSize();
  skeleton.setTag(kAnimationTag);
  skeleton.setPosition(size.width / 2, size.height / 2);
  skeleton.play(animationName, Skeleton::Play::Loop);
  button.setCascadeOpacity(false);
  button.setOpacity(0);
}

void openFeature(std::string_view key) {
  const Value& feature = redManager().feature(key);
  if (!feature["quiet"].toBool()) playCue(SoundCue::Open);
  redManager().markSeen(key);
  std::string opener = feature["open"].toText();
  if (const CardOffer* card = getCardOffer(); card && key == kFirstChargeKey) opener = card->opener;
  if (!opener.empty()) hall().open(opener);
}

}  // namespace

const CardOffer* getCardOffer() {
  static constexpr CardOffer kWeekCard{"周卡", "showWeekCard", "DT_CZZK"},
      kHalfMonthCard{"半月卡", "showHalfMonth", "DT_CZBYK"};
  if (ShopData::isOneYuan()) return &kWeekCard;
  return ShopData::isHalfMonth() ? &kHalfMonthCard : nullptr;
}

void bindFeature(Node& button, std::string_view key) {
  if (isHiddenHere(key)) return button.setVisible(false);
  const auto refresh = [&button, key = std::string(key)](std::string_view changedKey) {
    if (changedKey != key) return;
    const Value& dot = redManager().feature(key)["dot"];
    const Vec2 offset{float(dot["x"].toDouble()), float(dot["y"].toDouble())};
    button.setVisible(data().switches.isOn(key));
    setRedDot(button, hasRedDot(key), kDotOffset + offset, dot["picture"].toText(kRedDotPicture));
  };
  refresh(key);
  data().switches.changed.connect(&button, refresh);
  redManager().changed.connect(&button, refresh);
  showAnimation(button, key);
  data().player.changed.connect(&button, [&button, refresh, key = std::string(key)](int growId) {
    if ((growId == Grow::GOLD && key == kExchangeKey) || growId == Grow::KVOR_GUN_LV) refresh(key);
    if (growId == 0) showAnimation(button, key);
  });
  onTap(button, [key = std::string(key)] { openFeature(key); });
}

void bindBar(Node& bar, const std::vector<BarButton>& buttons,
             std::function<void(size_t visibleCount)> arranged) {
  std::vector<Node*> buttonNodes;
  std::vector<Vec2> slots;
  for (const auto& [name, key] : buttons) {
    buttonNodes.push_back(&bar.child(name));
    slots.push_back(buttonNodes.back()->getPosition());
    if (*key) bindFeature(*buttonNodes.back(), key);
  }
  const auto arrange = [buttonNodes, slots, arranged = std::move(arranged)] {
    size_t visibleCount = 0;
    for (Node* button : buttonNodes)
      if (button->isVisible()) button->setPosition(slots[visibleCount++]);
    callIfSet(arranged, visibleCount);
  };
  arrange();
  // The buttons are connected before, so their visibility is already up to date.
  data().switches.changed.connect(&bar, [arrange](std::string_view) { arrange(); });
}
