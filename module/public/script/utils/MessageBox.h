// Shows a toast, which disappears by itself, or a message box, which waits for an answer. With an
// empty text, nothing is shown.
#pragma once

#include <functional>
#include <string_view>

class Object;

void newTip(std::string_view text, double seconds = 1.5);

// Shows a message box. It has a cancel button only if `onCancel` is passed. A button first calls
// its function and then closes the box. The Enter key confirms, the back key cancels. A box without
// functions also closes when the player taps next to it.
struct DialogButtonTexts {
  const char *confirm = "确认", *cancel = "取消";
};
void newDialog(std::string_view text, std::function<void()> onConfirm = {},
               std::function<void()> onCancel = {}, const DialogButtonTexts& buttonTexts = {});
// The same for a question that belongs to a screen: if the screen is closed, the box is removed,
// and neither function is called.
void newDialog(
    const Object& screen, std::string_view text, std::function<void()> onConfirm,
    std::function<void()> onCancel = [] {}, const DialogButtonTexts& buttonTexts = {});
