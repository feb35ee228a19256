#include "module/hall2/script/views/activities/RevealPage.h"

#include "module/hall2/script/component/HeldPrizes.h"

void RevealPage::draw(const char* request, const Value& record, const Reveal& reveal) {
  constexpr double kLongest = 10;  // then the player may leave, but not draw again
  if (isPlaying_) return newTip("点击太快了！");
  askForDraw(*this, {request, record, reveal.won},
             [=, this](const Value& reply, const HeldPrizes& won) {
               isPlaying_ = true;
               hold(kLongest);
               Node& show = addChild(make<Node>());
               show.keep(won);
               show.runAction(sequence(wait(reveal.play(reply)), call([=, this, &show] {
                                         const Ref<Node> kept(&show);
                                         show.removeFromParent();
                                         isPlaying_ = false;
                                         release();
                                         change(reveal.then, reply);
                                       })));
             });
}
