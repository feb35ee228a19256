// Writes chat messages and notices, in the chat history and where they move over the screen. A
// player's message has a faceId: from 100 it is an item that he throws at another player (a row of
// the table "expression"), from 201 a phrase, from 301 an expression.
#pragma once

#include "engine/core/Value.h"
#include "engine/ui/RichText.h"

class Sprite;

enum Face { kPhrase = 200, kExpression = 300 };

void writeMessage(RichText& text, const Value& message, float fontSize);
void writeNotice(RichText& text, const Value& notice, float fontSize);

void loadFaces();  // loads the pictures of expressions and thrown items
// An animated expression by its number, from 1.
Ref<Sprite> newExpression(int number, float size);

// The colour of a player's text, by the number in the message.
Color talkColor(const Value& number);
