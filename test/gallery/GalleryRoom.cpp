/*
 * Fills a still picture of the fishing room with things that repeat: firing guns, turning coins,
 * nets and a bomb, while the bullets stand still at fixed angles. The layout supplies the guns and
 * the parent nodes, and addSprite places the rest.
 */
#include "engine/core/Text.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "engine/node/Sprite.h"
#include "test/gallery/Gallery.h"

namespace {

Sprite& addSprite(Node& parent, const std::string& picture, Vec2 position, float scale) {
  auto& sprite = parent.addChild(make<Sprite>(picture));
  sprite.setPosition(position);
  sprite.setScale(scale);
  return sprite;
}

}  // namespace

// Guns fire, bullets fly, nets open, coins turn.
void fillRoom(Node& page) {
  // Loaded before the sprites and animations below, which ask for their pictures by name.
  for (auto sheet : {"goldCoin", "superBomb", "bulletAtlas", "bomb_bravePioneer", "bxfd1"})
    pictures().loadSheet(std::string("game/effect/") + sheet);

  for (int seat = 0; seat < 4; ++seat) {
    auto& gun = page.child<Skeleton>(textf("seat%d/gun", seat));
    // Starts the same animation anew every 0.45 seconds, which makes the gun fire steadily.
    gun.runAction(repeatForever(sequence(call([&gun] { gun.play("sheji"); }), wait(0.45))));
  }
  // Two rows of four: coin 5 is in column 1 of row 1, at (602, 350). The last two are silver.
  // Frame times rise from 0.07 to 0.105 seconds, so the coins don't turn in step.
  for (int i = 0; i < 8; ++i)
    addSprite(page.child("coins"), "", {560.f + float(i % 4) * 42, 390 - float(i / 4) * 40}, 0.6f)
        .runAction(repeatForever(animate(make<Animation>(
            i < 6 ? "goldCoin_%02d.png" : "silverCoin_%02d.png", 0, 7, 0.07 + 0.005 * i))));
  addSprite(page.child("bullets"), "zd_jxxf1.png", {428, 190}, 0.5f).setRotation(-78);
  addSprite(page.child("bullets"), "zd_jxxf1.png", {444, 270}, 0.5f).setRotation(-78);
  addSprite(page.child("bullets"), "zd_lhsh1.png", {810, 200}, 0.5f).setRotation(-110);
  addSprite(page.child("bullets"), "zd_bxfd1.png", {895, 560}, 0.5f).setRotation(80);
  addSprite(page.child("nets"), "", {460, 350}, 0.75f)
      .runAction(repeatForever(animate(make<Animation>("bomb_bravePioneer_%02d.png", 0, 6, 0.1))));
  addSprite(page.child("nets"), "", {780, 330}, 0.9f)
      .runAction(repeatForever(animate(make<Animation>("bxfd1_%02d.png", 0, 6, 0.1))));
  addSprite(page.child("coins"), "", {760, 180}, 1)
      .runAction(repeatForever(animate(make<Animation>("superBomb_%02d.png", 0, 6, 0.1))));
}
