#include "module/kelpora/script/effects/Effects.h"

#include "engine/action/Actions.h"
#include "engine/anim/Particles.h"
#include "engine/draw/Label.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/TableRows.h"

template <>
const Columns<Effect>& columns<Effect>() {
  static const Columns<Effect> all{{"name", &Effect::name},         {"figure", &Effect::figure},
                                   {"movement", &Effect::movement}, {"loops", &Effect::loops},
                                   {"scale", &Effect::scale},       {"z", &Effect::z},
                                   {"seconds", &Effect::seconds},   {"sound", &Effect::sound}};
  return all;
}

TableEffects::TableEffects() : records_(readRows<Effect>("effects")) {}

const Effect* TableEffects::find(std::string_view name) const {
  return findRow(records_, &Effect::name, std::string(name));
}

namespace {

constexpr double kParticles = 2;  // s until a burst of particles has faded

// The node of an effect, and its duration in seconds.
std::pair<Ref<Node>, double> artOf(const Effect& effect) {
  if (effect.figure.ends_with(".plist")) return {make<Particles>(effect.figure), kParticles};
  const std::string path = tables().resources.figure(effect.figure);
  auto figure = make<Skeleton>(path);
  figure->play(effect.movement, effect.loops ? Skeleton::Play::Loop : Skeleton::Play::Once);
  return {figure, SkeletonData::get(path)->movement(effect.movement).seconds};
}

}  // namespace

Node& showEffect(std::string_view name, Node& parent, Vec2 at, std::function<void()> then) {
  static const Effect kNone;
  const Effect* row = tables().effects.find(name);
  if (!row) logUnknownName(name);
  const Effect& effect = row ? *row : kNone;
  const auto [art, seconds] = row ? artOf(effect) : std::pair(make<Node>(), 0.);
  sounds().playEffect(effect.sound);
  effectBegins(effect);
  Node& played = parent.addChild(art, effect.z);
  played.setPosition(at);
  played.setScale(effect.scale);
  if (!effect.loops || effect.seconds)
    played.runAction(sequence(wait(effect.seconds ? effect.seconds : seconds),
                              call(then ? std::move(then) : [] {}), removeSelf()));
  return played;
}

Node& effectPart(Node& played, std::string_view name) {
  auto* figure = dynamic_cast<Skeleton*>(&played);
  return figure ? figure->part(name) : played;
}

void setEffectText(Node& played, std::string_view part, std::string_view text, float room) {
  auto* label = dynamic_cast<Label*>(&effectPart(played, part));
  if (!label) return;
  label->setText(text);
  const float width = label->getContentSize().width;
  if (room && width > room) label->setScaleX(room / width);
}
