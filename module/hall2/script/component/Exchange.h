// The goods of the exchange mall: how they look, and how the player gets them. What can be held in
// one's hands comes by post.
#pragma once

#include "module/public/script/mvc/Parts.h"

// A cell for a record of data().change.getshopMsg(); its button exchanges on that screen.
void showExchangeGoods(Node& screen, const Row& row, const Value& goods);

// Says what the player lacks, else asks how many, or where to.
void exchange(Node& screen, const Value& goods);

// Goods and records of what is paid with a red packet: 1 with money, 2 with points; 0 all others.
int redPacketKind(const Value& exchangeId);
