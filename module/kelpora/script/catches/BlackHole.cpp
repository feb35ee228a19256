/*
 * Takes the listed fish out of the field, sends them spiralling to one point, and ties their
 * removal to the end of the effect.
 */
#include "module/kelpora/script/catches/BlackHole.h"

#include <vector>

#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/Effects.h"

Node& openBlackHole(Room& room, std::string_view effectName, Vec2 position, const Value& fishIds,
                    std::function<void()> onClosed) {
  FishField& field = *room.part<FishField>();
  std::vector<Ref<Fish>> swallowedFish;
  for (const Value& id : fishIds)
    if (auto fish = field.remove(id.toInt())) {
      fish->spiralInto(position);
      // The reference keeps the fish alive for the closing callback, although the field no longer
      // has it.
      swallowedFish.push_back(std::move(fish));
    }
  return showEffect(effectName, field, position,
                    [swallowedFish = std::move(swallowedFish), onClosed = std::move(onClosed)] {
                      for (const auto& fish : swallowedFish) fish->removeFromParent();
                      // Runs after the fish are gone. It is called without a check, so an empty
                      // function must not be passed.
                      onClosed();
                    });
}
