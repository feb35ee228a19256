#include "module/hall2/script/views/ActiveViews/RevealPage.h"

#include "engine/action/Actions.h"
#include "module/hall2/script/component/HeldPrizes.h"

void RevealPage::draw(const char* request, const Value& record, const Reveal& reveal) {
  askForDraw(*this, {request, record, reveal.won},
             [=, this](const Value& reply, const HeldPrizes& won) {
               const double seconds = reveal.play(reply);
               hold(seconds);
               Node& show = addChild(make<Node>());
               show.keep(won);
               show.runAction(sequence(wait(seconds), call([=, this, &show] {
                                         const Ref<Node> kept(&show);
                                         show.removeFromParent();
                                         reveal.then ? change(reveal.then, reply) : refresh();
                                       })));
             });
}
