// How what is said is written, in the history of the chat and where it flies over the screen. What
// players say stands behind a faceId: from 100 something they throw at somebody (a row of the table
// "expression"), from 201 a phrase, from 301 an expression.
#pragma once

#include "engine/core/Value.h"
#include "engine/ui/RichText.h"

class Sprite;

enum Face { kPhrase = 200, kExpression = 300 };

void writeLine(RichText& text, const Value& line, float fontSize);
void writeNotice(RichText& text, const Value& notice, float fontSize);

void loadFaces();  // the pictures of expressions and of what is thrown
// An expression by its number, from 1. It moves.
Ref<Sprite> newExpression(int number, float size);

// The colours that players may speak in, by the number that a line carries.
Color talkColor(const Value& number);
