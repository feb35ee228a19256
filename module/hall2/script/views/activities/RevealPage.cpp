#include "module/hall2/script/views/activities/RevealPage.h"

void RevealPage::draw(const char* request, const Value& record, const Reveal& reveal) {
  if (isPlaying_) return newTip("点击太快了！");
  askForDraw(*this,
             {.request = request,
              .record = record,
              .price = reveal.price,
              .items = reveal.won,
              .tell = reveal.tell,
              .refused = [this] { refresh(); }},
             [=, this](const Value& reply, const HeldPrizes& won) { begin(reveal, reply, won); });
}

void RevealPage::begin(const Reveal& reveal, const Value& reply, const HeldPrizes& won) {
  constexpr double kLongest = 7;  // whoever has seen enough of many draws may go then
  isPlaying_ = true;
  if (reveal.now) change(reveal.now, reply);
  double seconds = 0;
  guarded([&] { seconds = reveal.play(reply); });
  if (reveal.holds) hold(std::min(seconds, kLongest));
  Node& show = addChild(make<Node>());
  show.keep(won);
  show.runAction(sequence(wait(seconds), call([=, this, &show] {
                            const Ref<Node> kept(&show);
                            show.removeFromParent();
                            isPlaying_ = false;
                            if (reveal.holds) release();
                            if (reveal.then) reveal.then(reply);
                          })));
}
