/*
 * Shows a table row as a node for a limited time, with its sound. The rows are read once, when the
 * table is built, and showEffect() looks one up by name, lets makeArt() build the node and its
 * duration, then schedules the callback and the removal. The node it returns can be handed to
 * effectPart() and setEffectText() to reach and fill the parts of its figure.
 */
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

constexpr double kParticleSeconds = 2;  // until a burst of particles has faded

// The node of an effect, and its duration in seconds.
std::pair<Ref<Node>, double> makeArt(const Effect& effect) {
  // Particles take the file name as it stands, without the figure lookup, and get a fixed
  // duration.
  if (effect.figure.ends_with(".plist")) return {make<Particles>(effect.figure), kParticleSeconds};
  const std::string path = tables().resources.figure(effect.figure);
  auto skeleton = make<Skeleton>(path);
  skeleton->play(effect.movement, effect.loops ? Skeleton::Play::Loop : Skeleton::Play::Once);
  return {skeleton, SkeletonData::get(path)->animation(effect.movement).seconds};
}

}  // namespace

Node& showEffect(std::string_view name, Node& parent, Vec2 position, std::function<void()> done) {
  // Static because `effect` may refer to it. An unknown name so takes the same way with zero
  // seconds, and `done` is still called.
  static const Effect kNone;
  const Effect* row = tables().effects.find(name);
  if (!row) logUnknownName(name);
  const Effect& effect = row ? *row : kNone;
  const auto [art, seconds] = row ? makeArt(effect) : std::pair(make<Node>(), 0.);
  sounds().playEffect(effect.sound);
  effectStarted(effect);
  Node& node = parent.addChild(art, effect.z);
  node.setPosition(position);
  node.setScale(effect.scale);
  // A looping row without seconds gets no action: it stays until someone removes it, and `done`
  // isn't called. Otherwise the row's seconds go before those of the art.
  if (!effect.loops || effect.seconds)
    node.runAction(sequence(wait(effect.seconds ? effect.seconds : seconds),
                            call(done ? std::move(done) : [] {}), removeSelf()));
  return node;
}

Node& effectPart(Node& effect, std::string_view name) {
  auto* skeleton = dynamic_cast<Skeleton*>(&effect);
  return skeleton ? skeleton->part(name) : effect;
}

void setEffectText(Node& effect, std::string_view part, std::string_view text, float maxWidth) {
  auto* label = dynamic_cast<Label*>(&effectPart(effect, part));
  if (!label) return;
  label->setText(text);
  // Text 800 wide with a limit of 640 is scaled to 0.8 in width only. A limit of 0 means none.
  const float width = label->getContentSize().width;
  if (maxWidth && width > maxWidth) label->setScaleX(maxWidth / width);
}
