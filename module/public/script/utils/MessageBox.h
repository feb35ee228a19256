// How every screen speaks to the player in passing: a toast that floats up and fades, and a box
// that waits for an answer. An empty text shows nothing.
#pragma once

#include <functional>
#include <string_view>

class Object;

void newTip(std::string_view text, double seconds = 1.5);

// The confirm button is always there, the cancel button only with something to do. A button acts
// first and closes the box then. Enter confirms, the back key cancels.
struct DialogTexts {
  const char *confirm = "确认", *cancel = "取消";
};
void newDialog(std::string_view text, std::function<void()> onConfirm = {},
               std::function<void()> onCancel = {}, const DialogTexts& texts = {});
// What a screen asks goes with that screen, and nobody answers it then.
void newDialog(
    const Object& screen, std::string_view text, std::function<void()> onConfirm,
    std::function<void()> onCancel = [] {}, const DialogTexts& texts = {});
