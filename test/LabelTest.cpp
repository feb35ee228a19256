// Labels: their size, their line breaks, and texts that are too long.
#include "engine/node/Label.h"

#include <SDL2/SDL_image.h>

#include "engine/core/Text.h"
#include "engine/draw/Font.h"
#include "engine/draw/Texture.h"
#include "engine/file/Files.h"
#include "test/EngineFixture.h"

namespace {

using LabelTest = EngineFixture;

// In this font a Chinese character is as wide as the font size, and a line is 1.2 times as high:
// two characters at 20 give 40x24. The longest line sets the width, a text area replaces the
// measured size, and an empty text keeps the height of one line.
TEST_F(LabelTest, SizeIsKnownImmediately) {
  Label label("金币", 20);
  EXPECT_EQ(label.getContentSize(), Size(40, 24));
  label.setText("金币金币");
  EXPECT_EQ(label.getContentSize(), Size(80, 24));
  label.setFontSize(10);
  EXPECT_EQ(label.getContentSize(), Size(40, 12));
  label.setText("金\n币金");
  EXPECT_EQ(label.getContentSize(), Size(20, 24));
  label.setTextArea({100, 50});
  EXPECT_EQ(label.getContentSize(), Size(100, 50));
  label.setTextArea({});
  label.setText("");
  EXPECT_EQ(label.getContentSize(), Size(0, 12));
}

TEST_F(LabelTest, LinesBreakBetweenWordsAndByPunctuation) {
  struct {
    const char *text, *lines;
  } cases[] = {
      {"one two three", "one|two|three"},
      {"一二三四五六七", "一二三四五|六七"},
      {"一二三四五，六七", "一二三四|五，六七"},  // no line begins with a comma
      {"一二三四（五六）", "一二三四|（五六）"},  // none ends with an opening mark
      {"abcdefghijkl", "abcde|fghij|kl"},         // a word that is longer than a line
      {"一二\n\n三", "一二||三"},
      {"ab   cd", "ab|cd"},
  };
  for (auto& [text, expected] : cases) {
    std::string lines;
    // Each character counts as 1 wide here, so the limit of 5 means five characters and no font is
    // needed.
    for (auto& line : wrapText(decodeUtf8(text), 5, [](char32_t) { return 1.f; }))
      lines += (lines.empty() ? "" : "|") + encodeUtf8(line.text);
    EXPECT_EQ(lines, expected);
  }
}

TEST_F(LabelTest, EllipsisKeepsTheBox) {
  Label label("一二三四五六七八九十", 10);
  // Five characters of 10 fit into 50, so ten need two lines. The height 0 sets no limit, but with
  // an ellipsis it leaves just one line, while 24 has room for two.
  label.setTextArea({50, 0});
  EXPECT_EQ(label.lineCount(), 2);
  label.setEllipsis(true);
  EXPECT_EQ(label.lineCount(), 1);
  EXPECT_EQ(label.getContentSize(), Size(50, 12));
  label.setTextArea({50, 24});
  EXPECT_EQ(label.lineCount(), 2);
}

TEST_F(LabelTest, CharactersMayComeFromPictures) {
  // The files written below are found by their bare names only because this folder is searched.
  files().addSearchPath(files().writableFolder());
  IMG_SavePNG(makePixels(3, 2).get(), (testFolder + "digits.png").c_str());
  // The picture of 3x2 holds three cells of 1x2 for the characters 0, 1 and 2.
  EXPECT_EQ(BitmapLabel("digits.png", {1, 2}, '0', "2012").getContentSize(), Size(4, 2));

  files().write("gold.fnt",
                "common lineHeight=30 base=20\npage id=0 file=\"digits.png\"\n"
                "char id=49 x=0 y=0 width=1 height=2 xoffset=0 yoffset=1 xadvance=14 page=0\n");
  // Character 49 is "1". Its advance counts, not its width: 2 * 14 = 28, by the line height of 30.
  EXPECT_EQ(BitmapLabel("gold.fnt", "11").getContentSize(), Size(28, 30));

  BitmapLabel missing("font/missing.fnt", "11");
  EXPECT_GT(missing.getContentSize().width, 0);
  // This description has no page and no characters. Creating the label must survive that and
  // report the file by name.
  files().write("torn.fnt", "common lineHeight=30\n");
  BitmapLabel torn("torn.fnt", "11");
  EXPECT_NE(takeErrors().find("torn.fnt"), std::string::npos);
}

}  // namespace
