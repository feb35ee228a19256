#include "module/kelpora/script/Kelpora.h"

namespace {

// The messages of a room. The room handles all of them.
struct KvorMsg : BaseMsg {
  KvorMsg() : BaseMsg("kelpora/res/pb/PBkvor.pb") {
    forwardToGame();
    preventRepeats("kvor_eliminate_use_take_all_card");
    // The server replies with a separate message if the prop has called a fish.
    on("kvor_user_prop_summon",
       [this](const Value& reply) { answerCaller("kvor_user_prop", reply); });
    forwardToGame("kvor_user_prop_summon");
  }
};

}  // namespace

void Kelpora::createMessageManagers() {
  sounds_.preLoadEffect();
  roomMessageManager_ = make<KvorMsg>();
}

REGISTER_GAME(Kelpora, {.id = Kelpora::kId,
                        .names = {"kelpora", "kvor"},
                        .dir = "kelpora",
                        .domainGrow = {10000, 10001, 10002, 10010},
                        .lobbyBgSound = "sound/fish/1-BGM_kvor-dt1.mp3",
                        .zoneCount = 12,
                        .pictureFolders = {"UI/UI2", "UI/UI3"}});
