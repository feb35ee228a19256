#include "module/kelpora/script/skills/SkillButton.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/popup/PopupNoFreeSkillWarning.h"
#include "module/kelpora/script/room/Elapsed.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr float kScale = 0.85f, kPressed = 0.95f;
constexpr double kLong = 1;    // s: a longer press shows the description
constexpr double kAnswer = 2;  // s to wait for the server's reply

}  // namespace

SkillButton::SkillButton(Room& room, const Prop& prop) : prop(prop), room_(room) {
  const Node& art = addChild(loadLayout("kelpora/res/skills/SkillButton.csb"));
  setContentSize(art.getContentSize());
  setAnchorPoint({0.5f, 0.5f});
  setScale(kScale);
  setPicture("icon", "game/skill/" + prop.picture + ".png");
  if (const RoomItem* item = tables().items.getRecordById(prop.id)) {
    setText("Text_title", item->name);
    setText("Text_help", item->description);
    if (prop.id == room.zone.summonProp) setText("Text_name", item->name);
  }
  Node& help = part("Panel_help");
  help.setPosition(help.getPosition() + prop.help);

  const auto lifted = [this](const Touch& touch) {
    const bool isHelp = held_ > kLong;
    if (!press_.end(touch)) return false;
    letGo();
    return !isHelp;
  };
  setTouchListener({.began =
                        [this](const Touch& touch) {
                          if (!press_.begin(touch)) return TouchClaim::No;
                          setScale(kPressed);
                          return TouchClaim::Yes;
                        },
                    .ended =
                        [this, lifted](const Touch& touch) {
                          if (lifted(touch) && isTap(*this, touch)) tap();
                        },
                    .cancelled = [lifted](const Touch& touch) { lifted(touch); }});
  scheduleUpdate([this, passed = Elapsed()](double) mutable { pass(passed()); });
}

void SkillButton::letGo() {
  held_ = 0;
  setScale(kScale);
  setShown("Panel_help", false);
}

// --- Display ---

int64_t SkillButton::count() const { return room_.ownSeat() ? room_.ownSeat()->item(prop.id) : 0; }

// Some skins make the props cheaper.
int SkillButton::price() const {
  const SeatRecord* own = room_.ownSeat();
  if (!own || prop.id == room_.zone.summonProp) return prop.price;
  return int(roundedUp(prop.price * tables().skins.worn(own->skinId).skillcut));
}

bool SkillButton::isFree() const {
  return !count() && prop.freeUntil &&
         data().player.grow(prop.freeUntil) > VQTimeUtil::getCurrentSecondInt();
}

bool SkillButton::isBlocked() const {
  const SeatRecord* own = room_.ownSeat();
  const bool inFury = own && own->runningProp == KelporaDef::Prop_Violent;
  return (prop.id == KelporaDef::Prop_Lock && inFury) ||
         (prop.shoots && room_.part<HeldWeapons>()->blocksProps());
}

void SkillButton::refresh() {
  if (isBlocked()) left_ = 0;
  const int64_t count = data().player.displayedCount(prop.id);
  setShown("Image_count", left_ <= 0);
  setShown("Text_count", count > 0);
  setShown("Text_free", isFree());
  setShown("Node_price", !count && !isFree());
  setText("Text_count", std::min<int64_t>(count, 9999));
  setText("Text_price", price());
  part("icon").setGrey(isBlocked());
  part<RadialProgress>("Radial_left").setPercent(float(left_ / total_ * 100));
}

void SkillButton::run(double left, double total) {
  left_ = left;
  total_ = total;
  awaits_ = 0;
  refresh();
  if (std::exchange(paysAtOnce_, false)) showPaid();
}

void SkillButton::refused() {
  awaits_ = 0;
  paysAtOnce_ = false;
}

void SkillButton::pass(double seconds) {
  awaits_ = std::max(0., awaits_ - seconds);
  if (press_.isDown() && (held_ += seconds) > kLong) setShown("Panel_help", true);
  if (left_ <= 0) return;
  left_ = std::max(0., left_ - seconds);
  left_ > 0 ? part<RadialProgress>("Radial_left").setPercent(float(left_ / total_ * 100))
            : refresh();
}

// --- Use ---

void SkillButton::tap() {
  sounds().playEffect("ClickItemBtn");
  SeatRecord* own = room_.ownSeat();
  if (!own || left_ > 0 || awaits_ > 0 || isBlocked()) return;
  room_.part<GunMenu>()->close();
  if (prop.shoots && room_.zone.coinCheck && !own->canShoot(prop.id)) return newTip("金币不足");
  if (count()) return use();
  if (*prop.lowVip && !data().player.grow(Grow::VIP)) return newTip(prop.lowVip);
  if (isFree()) return use();
  if (data().player.grow(Grow::DIAMOND) < price()) return void(showPopup("lackofdiamond"));
  paysAtOnce_ = !KelporaUserDefault::noFreeSkillWarning.get();
  askBeforeDiamonds([id = prop.id, button = Weak(this)] {
    if (button) button->awaits_ = kAnswer;
    cmd("kvor_user_prop", {{"propType", id}});
  });
}

void SkillButton::use() {
  awaits_ = kAnswer;
  cmd("kvor_user_prop", {{"propType", prop.id}});
}

void SkillButton::showPaid() {
  auto& paid = addChild(make<Label>("-" + std::to_string(price()), 24), 6);
  paid.setTextColor({255, 255, 0});
  paid.setPosition(40, 100);
  auto& diamond = paid.addChild(make<Sprite>("game/popup/zuanshi.png"));
  diamond.setPosition(paid.getContentSize().width + 16, paid.getContentSize().height / 2);
  paid.runAction(sequence(moveBy(0.8, {0, 30}), removeSelf()));
}
