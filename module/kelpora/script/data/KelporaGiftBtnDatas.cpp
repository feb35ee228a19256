#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/TableRows.h"

static auto namesOf(Topic) { return std::to_array<std::string_view>({"Active", "Small", "Elf"}); }
static void readCell(const Value& value, std::optional<Topic>& cell) {
  readCell(value, cell.emplace());
}

template <>
const Columns<GiftButton>& columns<GiftButton>() {
  using Button = GiftButton;
  static const Columns<Button> all{
      {"btnImage", &Button::btnImage}, {"name", &Button::name},
      {"funcType", &Button::funcType}, {"popup", &Button::popup},
      {"opener", &Button::opener},     {"topic", &Button::topic},
      {"outdated", &Button::outdated}, {"stateKey", &Button::stateKey},
      {"rank", &Button::rank},         {"groupType", &Button::groupType}};
  return all;
}

namespace {

constexpr int kMinTopicLevel = 800;  // the cannon level that opens the topics
constexpr const char kMakeGift[] = "btnMakeGift", kSmallTopic[] = "btnTopicSmallActive";

bool isShown(const GiftButton& button) {
  if (!data().switches.isOn(button.stateKey)) return false;
  if (button.stateKey == "btnNewPlayerAct")
    return data().player.getPlayer()["noviceActivePeriod"].toBool();
  return button.stateKey == "btnActivity" ||
         data().player.grow(Grow::KVOR_GUN_LV) >= kMinTopicLevel;
}

std::vector<GiftButton> withoutHighest(std::vector<GiftButton> buttons) {
  if (!buttons.empty()) buttons.pop_back();
  return buttons;
}

}  // namespace

KelporaGiftBtnDatas::KelporaGiftBtnDatas()
    : events_(readRows<GiftButton>("event-buttons")), gifts_(readRows<GiftButton>("gift-buttons")) {
  for (auto* buttons : {&events_, &gifts_})
    std::ranges::stable_sort(*buttons, {}, &GiftButton::rank);
}

std::vector<GiftButton> KelporaGiftBtnDatas::events() const {
  std::vector<GiftButton> shownEvents;
  std::ranges::copy_if(events_, std::back_inserter(shownEvents), isShown);
  for (GiftButton& button : shownEvents)
    if (button.stateKey == kSmallTopic && TopicData::getGroup(Topic::Small) == 2)
      button.btnImage = "img/kelpora/gameUI/mjbz.png";
  return shownEvents;
}

std::vector<GiftButton> KelporaGiftBtnDatas::gifts() const {
  std::vector<GiftButton> runningGifts;
  for (GiftButton button : gifts_) {
    const auto found = endTimes_.find(button.groupType);
    if (button.stateKey != kMakeGift)
      button.limitTimes = found == endTimes_.end() ? 0 : found->second;
    else if (OfferData::getMakeGiftTime() > 0)
      button.limitTimes = data().player.getPlayer()["customGift"]["endTime"].toInt();
    if (button.limitTimes > 0) runningGifts.push_back(button);
  }
  return runningGifts;
}

std::vector<GiftButton> KelporaGiftBtnDatas::leftButtons() const {
  return withoutHighest(events());
}

std::vector<GiftButton> KelporaGiftBtnDatas::rightButtons(const Zone& zone) const {
  if (zone.giftButtons.empty()) return {};
  std::vector<GiftButton> buttons = zone.giftButtons;
  std::ranges::copy(withoutHighest(gifts()), std::back_inserter(buttons));
  return buttons;
}

std::vector<GiftButton> KelporaGiftBtnDatas::promoted() const {
  std::vector<GiftButton> highest;
  for (const auto& buttons : {events(), gifts()})
    if (!buttons.empty()) highest.push_back(buttons.back());
  return highest;
}
