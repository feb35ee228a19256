/*
 * Turns a row of the effects table into a node that plays a particle burst or a skeleton
 * animation, with its sound, and that removes itself when its time is up. The duration comes from
 * the row or else from the figure, so callers can wait for the end. The text helpers work on the
 * node that showEffect() returns, and look for a named part in it if it is a skeleton.
 */
#include "module/kelpora/script/utils/Effects.h"

#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/node/Particles.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

constexpr double kParticleSeconds = 2;  // until a burst of particles has faded

// The node of an effect, and its duration in seconds.
std::pair<Ref<Node>, double> makeEffectNode(const Effect& effect) {
  if (effect.figure.ends_with(".plist")) return {make<Particles>(effect.figure), kParticleSeconds};
  const std::string path = tables().resources.figurePath(effect.figure);
  auto skeleton = make<Skeleton>(path);
  skeleton->play(effect.animationName, effect.loops ? Skeleton::Play::Loop : Skeleton::Play::Once);
  return {skeleton, SkeletonData::get(path)->animation(effect.animationName).durationSeconds};
}

}  // namespace

Node& showEffect(std::string_view effectName, Node& parent, Vec2 position,
                 std::function<void()> done) {
  // Static, because listeners and the code below hold a reference to it. With it an unknown name
  // is logged and then takes the same path as a known one, on an empty node.
  static const Effect kNoEffect;
  const Effect* row = tables().effects.find(effectName);
  if (!row) logUnknownName(effectName);
  const Effect& effect = row ? *row : kNoEffect;
  const auto [effectNode, figureSeconds] =
      row ? makeEffectNode(effect) : std::pair(make<Node>(), 0.);
  sounds().playEffect(effect.sound);
  effectStarted(effect);
  Node& node = parent.addChild(effectNode, effect.zOrder);
  node.setPosition(position);
  node.setScale(effect.scale);
  // The row's duration has priority: a figure of 1.5 s with durationSeconds 3 ends after 3 s, with
  // 0 after 1.5 s. `done` runs before the node is removed, and an empty one is replaced because
  // call() gets a function in either case.
  if (!effect.loops || effect.durationSeconds)
    node.runAction(sequence(wait(effect.durationSeconds ? effect.durationSeconds : figureSeconds),
                            call(done ? std::move(done) : [] {}), removeSelf()));
  return node;
}

Node& effectPart(Node& effect, std::string_view partName) {
  auto* skeleton = dynamic_cast<Skeleton*>(&effect);
  return skeleton ? skeleton->part(partName) : effect;
}

void setEffectText(Node& effect, std::string_view partName, std::string_view text, float maxWidth) {
  auto* label = dynamic_cast<Label*>(&effectPart(effect, partName));
  if (!label) return;
  label->setText(text);
  const float width = label->getContentSize().width;
  // Only the width shrinks: a text 300 wide with a maxWidth of 200 is scaled to about 0.67.
  if (maxWidth && width > maxWidth) label->setScaleX(maxWidth / width);
}
