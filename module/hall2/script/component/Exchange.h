// Shows the goods of the exchange mall and exchanges them. Real goods are sent by post.
#pragma once

#include "module/public/script/mvc/Parts.h"

// Fills a cell with a record of data().exchangeMall.getshopMsg(). Its button calls startExchange().
void showExchangeGoods(Node& screen, const Row& row, const Value& goods);

// If the player can't have the goods, tells him why. Otherwise asks for the number or the address.
void startExchange(Node& screen, const Value& goods);

// Whether the goods are a red packet: 1 with money, 2 with points, 0 for other goods.
int redPacketKind(const Value& exchangeId);
