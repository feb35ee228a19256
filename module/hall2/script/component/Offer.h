// An offer that the player has bought closes, and nothing follows it: neither the next offer nor
// the shop that it had taken the place of.
#pragma once

class ViewBase;

void endWhenBought(ViewBase& offer, int goodsGroup);
