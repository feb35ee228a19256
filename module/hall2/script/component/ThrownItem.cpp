/*
 * Lets a picture fly from one point to another, then grow and fade while a sound plays. The chat
 * message gives the face id, which selects both the picture and the sound. The picture belongs to
 * the running scene and removes itself at the end, so the caller has nothing to clean up.
 */
#include "module/hall2/script/component/ThrownItem.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/component/ChatLine.h"
#include "module/hall2/script/data/ChatData.h"

namespace {

// If several items land together, only the first one makes a sound.
void playLandingSound(int faceId) {
  constexpr double kMinRepeatSeconds = 2;
  // Shared by all items, whatever their face id. After a sound at second 10, a landing at 11 is
  // silent and one at 12.5 is heard.
  static double nextSoundAt = 0;
  if (steadySeconds() < nextSoundAt) return;
  nextSoundAt = steadySeconds() + kMinRepeatSeconds;
  soundManager().playEffect(textf("audio/expression_audio/chatface_%d.mp3", faceId));
}

}  // namespace

void showThrownItem(Vec2 from, Vec2 to, const Value& message) {
  constexpr double kFlightSeconds = 1.2, kLandingSeconds = 0.3;
  constexpr float kItemSize = 80;
  constexpr int kItemZOrder = 1000;
  const int faceId = int(message["faceId"].toInt());
  const Value& item = ChatData::getThrownItem(faceId);
  if (!item) return;
  loadChatPictures();
  auto& picture = director().getRunningScene()->addChild(
      make<Sprite>(item["icon"].toText() + ".png"), kItemZOrder, "Image_thrown");
  picture.setContentSize({kItemSize, kItemSize});
  picture.setPosition(from);
  // Mirrors the picture if it flies to the left or straight up.
  picture.setFlippedX(to.x < from.x || (to.x == from.x && to.y > from.y));
  picture.runAction(
      sequence(moveTo(kFlightSeconds, to), call([faceId] { playLandingSound(faceId); }),
               together(scaleTo(kLandingSeconds, 1.6f), fadeOut(kLandingSeconds)), removeSelf()));
}
