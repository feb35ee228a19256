/*
 * Tests text input, editing and the wrapping of styled text. Input goes through the director,
 * which passes typed text, editing commands and unfinished text of an input method to the field
 * that has the focus. The tests check the field's text, caret and events after each step. The last
 * test needs no input: it groups the pieces of a rich text by height to see where its lines break.
 */
#include "test/WidgetFixture.h"

namespace {

class WidgetTexts : public WidgetFixture {};

TEST_F(WidgetTexts, CanBeTypedIntoField) {
  auto& field = add(make<TextField>("账号"), {0, 0, 200, 40});
  field.onFocus = [this] { eventLog += "focus "; };
  field.onFocusLost = [this] { eventLog += "blur "; };
  field.onEnterKey = [this] { eventLog += "return "; };
  field.onChange = [&] { eventLog += field.getText() + " "; };
  field.setMaxLength(4);
  // No field has the focus yet, so this text must vanish.
  director().typeText("nobody");
  tap({50, 20});
  // A tap on the field that already has the focus must not report it again.
  tap({60, 20});
  director().typeText("鱼\n1");
  director().typeText("234");
  director().typeText("5");
  director().editText(TextEdit::Backspace);
  // The line feed is dropped. The limit of 4 counts characters, not bytes, so only 2 and 3 of
  // "234" fit. The 5 changes nothing and therefore causes no event.
  EXPECT_EQ(takeEventLog(), "focus 鱼1 鱼123 鱼12 ");
  EXPECT_EQ(field.describeSelf(), "鱼12");
  field.setPassword(true);
  EXPECT_EQ(field.describeSelf(), "●●●");
  director().editText(TextEdit::SelectAll);
  EXPECT_EQ(director().selectedText(), "") << "A password must never be copied.";
  // Text set by the program is cut to the limit too, but isn't reported as a change.
  field.setText("abcdef");
  EXPECT_EQ(field.getText(), "abcd");
  EXPECT_EQ(takeEventLog(), "");
  tap({500, 500});
  EXPECT_EQ(takeEventLog(), "blur ");
  field.focus();
  field.setText("");
  // The field is empty, so there is nothing to delete and no change to report.
  director().editText(TextEdit::Backspace);
  director().handleKey(Key::Enter);
  EXPECT_EQ(takeEventLog(), "focus return ");
  EXPECT_EQ(field.describeSelf(), "") << "The placeholder is no text of the player.";
}

TEST_F(WidgetTexts, CanBeEditedAnywhere) {
  const Ref<Node> form = makeNode(600, 100);
  scene->addChild(form);
  auto& field = add(make<TextField>(), {0, 0, 200, 40}, form.get());
  auto& otherField = add(make<TextField>(), {300, 0, 100, 40}, form.get());
  // Lies under the button below, so moving from field to field must skip it.
  add(make<TextField>(), {300, 300, 100, 40});
  add(make<Button>(), {300, 300, 100, 40});  // covers the field
  field.setText("player77");
  field.focus();
  const struct {
    std::vector<TextEdit> edits;
    const char *typed, *text;
  } cases[] = {{{TextEdit::Home, TextEdit::Delete}, "P", "Player77"},
               {{TextEdit::Left, TextEdit::Left, TextEdit::Backspace}, "", "Player77"},
               {{TextEdit::End, TextEdit::Left, TextEdit::Backspace}, "8", "Player87"},
               {{TextEdit::SelectAll}, "nobody", "nobody"},
               {{TextEdit::SelectAll, TextEdit::Backspace}, "x", "x"},
               {{TextEdit::SelectAll, TextEdit::Left}, "Player87", "Player87x"},
               {{TextEdit::End, TextEdit::Backspace}, "!", "Player87!"}};
  // Text and caret carry over from row to row. After the first row the caret is behind the P: the
  // second row moves it to the start, where another Left and Backspace do nothing. With everything
  // selected, Left only ends the selection at the start and keeps the x.
  for (const auto& [edits, typed, text] : cases) {
    for (const TextEdit edit : edits) director().editText(edit);
    director().typeText(typed);
    EXPECT_EQ(field.getText(), text);
  }
  // Puts the caret before the first letter, where the input method then shows its text.
  tap({1, 20});
  director().setUnfinishedText("ni'hao");
  EXPECT_EQ(field.describeSelf(), "ni'haoPlayer87!");
  EXPECT_EQ(field.getText(), "Player87!") << "Text of the input method is not typed yet.";
  EXPECT_GT(director().caretBox().x, 20)
      << "The candidates must be next to the text of the input method.";
  director().typeText("你好");
  EXPECT_EQ(field.getText(), "你好Player87!");

  director().setUnfinishedText("吗");
  field.dropFocus();
  EXPECT_EQ(field.getText(), "你好吗Player87!")
      << "Text of the input method must be kept if the focus is lost.";
  director().editText(TextEdit::NextField);
  EXPECT_TRUE(field.hasFocus()) << "If no field has the focus, the first one must get it.";
  director().editText(TextEdit::NextField);
  EXPECT_TRUE(otherField.hasFocus());
  director().editText(TextEdit::NextField);
  EXPECT_TRUE(field.hasFocus()) << "After the last field, the first one must get the focus.";
  // Now field is the only one that can be reached, so going backwards returns to it.
  otherField.setVisible(false);
  director().editText(TextEdit::PreviousField);
  EXPECT_TRUE(field.hasFocus());
}

TEST_F(WidgetTexts, SeveralLinesAreEditedWhereTheyAreTapped) {
  auto& field = add(make<TextField>("", 20), {0, 0, 105, 100});
  field.setWrapping(true);
  field.focus();
  director().typeText("一二三四五六七八");
  // Five characters of 20 points fit into 105, so the second line is 六七八. The tap at x = 42 falls
  // between 七 and 八.
  tap({42, 64});
  director().typeText("鱼");
  EXPECT_EQ(field.getText(), "一二三四五六七鱼八");
  EXPECT_NEAR(director().caretBox().x, 60, 1);
  // The caret keeps its x = 60 and lands behind 三. After 虾 is typed there it is at 80, and the
  // lines break anew, so Down leads behind 鱼.
  director().editText(TextEdit::Up);
  director().typeText("虾");
  director().handleKey(Key::Enter);
  director().editText(TextEdit::Down);
  director().typeText("蟹");
  EXPECT_EQ(field.getText(), "一二三虾四五六七鱼蟹八")
      << "In a field with several lines, Enter must not end the input.";
}

// Typing replaces a text with which the form was filled, but not what the player has typed before.
TEST_F(WidgetTexts, TypingReplacesFilledInText) {
  const Ref<Node> form = makeNode(600, 100);
  scene->addChild(form);
  auto& field = add(make<TextField>(), {0, 0, 400, 40}, form.get());
  director().addKeyListener(*form, [this](Key) { eventLog += "form "; });
  field.setText("guest1234567890a");
  tap({50, 20});
  director().setUnfinishedText("");  // input methods send this before anything is typed
  director().typeText("play");
  EXPECT_EQ(field.getText(), "play");
  // The field has no handler for Enter, so the key reaches the listener of the form.
  director().handleKey(Key::Enter);
  EXPECT_EQ(takeEventLog(), "form ");
  EXPECT_TRUE(field.hasFocus())
      << "The field must keep the focus, as the form may refuse the text.";
  form->setVisible(false);
  // While the form is hidden, its field must not take any text.
  director().typeText("nobody");
  form->setVisible(true);
  // Taps behind the end of the short text, which puts the caret after "play".
  tap({390, 20});
  director().typeText("er");
  EXPECT_EQ(field.getText(), "player");
  director().editText(TextEdit::SelectAll);
  director().setUnfinishedText("ni");
  // Unfinished text removes the selection at once, although it isn't part of the text itself yet.
  EXPECT_EQ(field.getText(), "");
}

TEST_F(WidgetTexts, WrapWithSeveralStyles) {
  auto& text = scene->addChild(make<RichText>());
  const RichText::Style plain{{}, 20}, large{{255, 0, 0}, 40};
  // Joins the pieces whose centres have the same height, from top to bottom. "|" ends a piece, "/"
  // a line, and "*" is a node without text. Pieces of different sizes form one line only if they
  // are centred on it.
  auto wrappedLines = [&] {
    std::map<float, std::string, std::greater<>> byHeight;
    for (auto& child : text.getChildren()) {
      auto* label = dynamic_cast<Label*>(child.get());
      byHeight[child->getBoundingBox().center().y] += label ? label->getText() + "|" : "*|";
    }
    std::string joined;
    for (auto& [height, line] : byHeight) joined += line + "/";
    return joined;
  };
  text.addText("您距离大奖", plain);
  EXPECT_NEAR(text.getContentSize().width, 100, 1);
  EXPECT_NEAR(text.getContentSize().height, 24, 1);
  text.addText("仅差", large);
  EXPECT_NEAR(text.getContentSize().height, 48, 1);
  EXPECT_EQ(wrappedLines(), "您距离大奖|仅差|/");

  text.setWidth(150);
  // 100 + 40 points fit into 150, but a second large character doesn't, so 仅差 is split. Both lines
  // contain large text and are 48 high.
  EXPECT_EQ(wrappedLines(), "您距离大奖|仅|/差|/");
  EXPECT_NEAR(text.getContentSize().height, 96, 1);
  text.addText("  two more words\n", plain);
  text.addNode(makeNode(60, 30));
  text.addNode(makeNode(100, 30));
  // The space at the break is dropped. The nodes need 60 + 100 points, more than 150, so each gets
  // its own line.
  EXPECT_EQ(wrappedLines(), "您距离大奖|仅|/差|  two more|/words|/*|/*|/");
  EXPECT_NEAR(text.getContentSize().height, 96 + 24 + 30 + 30, 1);

  auto copy = text.clone();
  auto& copiedText = dynamic_cast<RichText&>(*copy);
  text.clear();
  EXPECT_EQ(text.getChildren().size(), 0u);
  // Width 0 ends the wrapping: the seven pieces become three texts and two nodes again.
  copiedText.setWidth(0);
  EXPECT_EQ(copiedText.getChildren().size(), 5u) << "The copy must have its own nodes.";
}

}  // namespace
