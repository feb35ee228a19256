// Writes chat messages and notices, in the chat history and where they move over the screen. A
// player's message has a faceId: from 100 it is an item that he throws at another player (a row of
// the table "expression"), from 201 a phrase, from 301 an expression.
#pragma once

#include "engine/core/Value.h"
#include "engine/ui/RichText.h"

class Sprite;

enum FaceIdOffset { kPhraseOffset = 200, kExpressionOffset = 300 };

void appendChatMessage(RichText& text, const Value& message, float fontSize);
void appendNotice(RichText& text, const Value& notice, float fontSize);

void loadChatPictures();  // loads the pictures of expressions and thrown items
// An animated expression by its number, from 1.
Ref<Sprite> newExpressionSprite(int number, float size);

// Tells the player that he has too little gold to throw an item in this room.
void warnOfMissingGold();

// The colour of a player's text, by the index in the message, from 0.
Color chatTextColor(const Value& colorIndex);
