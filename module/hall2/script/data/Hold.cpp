#include "module/hall2/script/data/Hold.h"

#include "module/hall2/script/data/PlayerStore.h"

Hold::Hold(PlayerStore& player, int growId, int64_t amount)
    : player_(&player), growId_(growId), amount_(amount) {
  player.holdBack(growId, amount);
}

void Hold::giveBack() {
  const int64_t amount = std::exchange(amount_, 0);
  if (PlayerStore* player = player_.get(); player && amount) player->holdBack(growId_, -amount);
}
