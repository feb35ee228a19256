#include "module/kelpora/script/catches/BlackHole.h"

#include <vector>

#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishField.h"

Node& openHole(Room& room, std::string_view effect, Vec2 at, const Value& fishIds,
               std::function<void()> closed) {
  FishField& field = *room.part<FishField>();
  std::vector<Ref<Fish>> swallowed;
  for (const Value& id : fishIds)
    if (auto fish = field.remove(id.toInt())) {
      fish->sink(at);
      swallowed.push_back(std::move(fish));
    }
  return showEffect(effect, field, at,
                    [swallowed = std::move(swallowed), closed = std::move(closed)] {
                      for (const auto& fish : swallowed) fish->removeFromParent();
                      closed();
                    });
}
