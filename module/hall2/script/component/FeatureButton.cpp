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

constexpr std::string_view kExchange = "btnExchangeCenter", kFirstCharge = "btnOneCharge";
constexpr Vec2 kDot{-10, -10};  // from the upper right corner

// These belong to the fishing game and are hidden elsewhere.
bool isOutOfPlace(std::string_view key) {
  constexpr std::string_view kOfFishing[] = {"btnSeaTask", "btnBatteryGift", "btnShareFriends"};
  return std::ranges::find(kOfFishing, key) != std::end(kOfFishing) && !GamesData::isFishing();
}

// Whether the button has a red dot. The exchange centre has one if the player has enough gold and
// hasn't opened it today.
bool hasRedDot(std::string_view key) {
  constexpr int64_t kWorthALook = 3000;
  if (key == kExchange && redManager().isNewToday(key))
    return data().player.grow(Grow::GOLD) >= kWorthALook;
  return redManager().getRedStateWithKey(key);
}

// Returns {skeleton, animation}. Some features have other animations at times.
Value figureOf(std::string_view key) {
  const Value& player = data().player.getPlayer();
  if (const CardOffer* card = getCardOffer(); card && key == kFirstCharge)
    return Value::list({"spine/DT_UIdonghua", card->animation});
  if (key == kFirstCharge &&
      player["firstGift"]["countdownEndTime"].toInt() > VQTimeUtil::getCurrentServerTime())
    return Value::list({"spine/xssc", "XSSC"});
  if (key == "btnDayTreasure" && player["dailyTreasureIcon"] == 1)
    return Value::list({"spine/DT_UIdonghua", "DT_MRBZ"});
  if (key == "btnNewPlayerAct" && player["noviceActivePeriod"].toBool())
    return Value::list({"spine/xsczan", "xsczan"});
  const Value& feature = redManager().feature(key);
  const Value topicFigure =
      feature.has("topic") ? TopicData::getFigure(Topic(feature["topic"].toInt())) : Value();
  return topicFigure ? topicFigure : feature["figure"];
}

// Shows the animation instead of the button's picture, if the file exists.
void animate(Node& button, std::string_view key) {
  constexpr int kTag = 7305;
  const Value figure = figureOf(key);
  const std::string skeleton = data().channelData.getHallBtnAnimPath() + figure[0].toText(),
                    movement = figure[1].toText();
  if (movement.empty() || !files().exists(skeleton + ".skeleton")) return;
  if (Node* before = button.getChildByTag(kTag)) {
    if (before->getName() == movement) return;
    before->removeFromParent();
  }
  auto& shown = button.addChild(make<Skeleton>(skeleton), -1, movement);
  const Size size = button.getContentSize();
  shown.setTag(kTag);
  shown.setPosition(size.width / 2, size.height / 2);
  shown.play(movement, Skeleton::Play::Loop);
  button.setCascadeOpacity(false);
  button.setOpacity(0);
}

void openFeature(std::string_view key) {
  const Value& feature = redManager().feature(key);
  if (!feature["quiet"].toBool()) playCue(SoundCue::Open);
  redManager().markSeen(key);
  std::string opener = feature["open"].toText();
  if (const CardOffer* card = getCardOffer(); card && key == kFirstCharge) opener = card->opener;
  if (!opener.empty()) hall().open(opener);
}

}  // namespace

const CardOffer* getCardOffer() {
  static constexpr CardOffer kWeek{"周卡", "showWeekCard", "DT_CZZK"},
      kHalfMonth{"半月卡", "showHalfMonth", "DT_CZBYK"};
  if (ShopData::isOneYuan()) return &kWeek;
  return ShopData::isHalfMonth() ? &kHalfMonth : nullptr;
}

void bindFeature(Node& button, std::string_view key) {
  if (isOutOfPlace(key)) return button.setVisible(false);
  const auto refresh = [&button, key = std::string(key)](std::string_view changed) {
    if (changed != key) return;
    const Value& dot = redManager().feature(key)["dot"];
    const Vec2 moved{float(dot["x"].toDouble()), float(dot["y"].toDouble())};
    button.setVisible(data().switches.isOn(key));
    setRedDot(button, hasRedDot(key), kDot + moved, dot["picture"].toText(kRedDot));
  };
  refresh(key);
  data().switches.changed.connect(&button, refresh);
  redManager().changed.connect(&button, refresh);
  animate(button, key);
  data().player.changed.connect(&button, [&button, refresh, key = std::string(key)](int id) {
    if ((id == Grow::GOLD && key == kExchange) || id == Grow::KVOR_GUN_LV) refresh(key);
    if (id == 0) animate(button, key);
  });
  onTap(button, [key = std::string(key)] { openFeature(key); });
}

void bindBar(Node& bar, const std::vector<BarButton>& buttons,
             std::function<void(size_t shown)> packed) {
  std::vector<Node*> nodes;
  std::vector<Vec2> slots;
  for (const auto& [name, key] : buttons) {
    nodes.push_back(&bar.child(name));
    slots.push_back(nodes.back()->getPosition());
    if (*key) bindFeature(*nodes.back(), key);
  }
  const auto pack = [nodes, slots, packed = std::move(packed)] {
    size_t shown = 0;
    for (Node* button : nodes)
      if (button->isVisible()) button->setPosition(slots[shown++]);
    callIfSet(packed, shown);
  };
  pack();
  // The buttons are connected before, so their visibility is already up to date.
  data().switches.changed.connect(&bar, [pack](std::string_view) { pack(); });
}
