// Texts that players read and write: amounts, prices, and the fields of forms.
#include <gtest/gtest.h>

#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/Validate.h"

namespace {

// Checks the functions that turn amounts and prices into short Chinese texts, and the rules that
// accept or refuse what is typed into forms. The tests feed inputs to free functions and compare
// the results, so they need no fixture or server and share no state. Decimals that don't fit a
// style are cut: 123'456 is 12.3456万 and becomes 12.34万, 12.3万 or 12万.
TEST(FormatTexts, AmountsAreCutNotRounded) {
  const struct {
    int64_t amount;
    // The default and the letter style shorten from 100'000, the other three from 10'000. A
    // fraction cut to zero vanishes, so 10'050 gives 1万, but 1.50万 keeps its last zero. From
    // 100'000'000 the styles agree on two decimals.
    const char *usual, *letters, *award, *fine, *whole;
  } cases[] = {
      {-500, "-500", "-500", "-500", "-500", "-500"},
      {9'999, "9999", "9999", "9999", "9999", "9999"},
      {10'000, "10000", "10000", "1万", "1万", "1万"},
      {10'050, "10050", "10050", "1万", "1万", "1万"},
      {10'500, "10500", "10500", "1万", "1.05万", "1万"},
      {15'000, "15000", "15000", "1.5万", "1.50万", "1万"},
      {99'999, "99999", "99999", "9.9万", "9.99万", "9万"},
      {100'000, "10万", "10w", "10万", "10万", "10万"},
      {100'099, "10万", "10w", "10万", "10万", "10万"},
      {123'456, "12.34万", "12.34w", "12.3万", "12.34万", "12万"},
      {99'999'999, "9999.99万", "9999.99w", "9999.9万", "9999.99万", "9999万"},
      {100'000'000, "1亿", "1y", "1亿", "1亿", "1亿"},
      {110'000'000, "1.10亿", "1.10y", "1.10亿", "1.10亿", "1.10亿"},
      {123'456'789, "1.23亿", "1.23y", "1.23亿", "1.23亿", "1.23亿"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(amountText(c.amount), c.usual);
    EXPECT_EQ(amountText(c.amount, kBitmapFontAmountStyle), c.letters);
    EXPECT_EQ(amountText(c.amount, kAwardAmountStyle), c.award);
    EXPECT_EQ(amountText(c.amount, kTwoDecimalsAmountStyle), c.fine);
    EXPECT_EQ(amountText(c.amount, kNoDecimalsAmountStyle), c.whole);
  }
}

TEST(FormatTexts, AmountsCanBeCompleteOrLimited) {
  EXPECT_EQ(amountText(99'999'999, kFullAmountStyle), "99999999");
  // Even the full style shortens once 亿 is reached.
  EXPECT_EQ(amountText(123'456'789, kFullAmountStyle), "1.23亿");
  EXPECT_EQ(atMostText(99, 99), "99");
  EXPECT_EQ(atMostText(100, 99), "99+");
  EXPECT_EQ(progressText(12, 10), "10/10");
}

TEST(FormatTexts, PricesAreConvertedFromFen) {
  const struct {
    int64_t fen;
    // The button pads the number to three characters: two spaces after 6, one after 30. 12'345'678
    // fen are 123456.78元, cut to 12.34万元.
    const char *plain, *button;
  } cases[] = {
      {0, "0元", "0  元"},
      {1, "0.01元", "0.01元"},
      {600, "6元", "6  元"},
      {650, "6.5元", "6.5元"},
      {3000, "30元", "30 元"},
      {64800, "648元", "648元"},
      {100'000, "1000元", "1000元"},
      {123'456, "1234.56元", "1234.56元"},
      {1'000'000, "10000元", "10000元"},
      {12'345'678, "123456.78元", "12.34万元"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(yuanText(c.fen), c.plain);
    EXPECT_EQ(RMBFormat(c.fen), c.button);
  }
  EXPECT_EQ(yuanText(650, "元购买"), "6.5元购买");
}

TEST(FormatTexts, FormsAcceptOnlyWhatServerAccepts) {
  using Rule = bool (*)(std::string_view);
  const struct {
    Rule rule;
    // The passwords mark the limits: 6 and 16 characters pass, 5 and 17 don't. Spaces around a
    // mobile number are accepted, inside it they aren't. The WeChat account may be left empty.
    std::vector<const char*> valid, invalid;
  } rules[] = {
      {isPwd,
       {"abc123", "Abcdefgh12345678"},
       {"", "abc12", "abc_123", "密码密码", "a2345678901234567"}},
      {isMobileNumber,
       {"13800138000", " 19912345678 ", "10000000000"},
       {"", "20000000000", "1380013800", "1380013800a", "+1380013800", "138 0013800"}},
      {isVerifyCode, {"012345"}, {"", "12345", "1234567", "-12345"}},
      {isOnlyNumber, {"0"}, {"", "1.5", "１"}},
      {isWeChatAccount, {"", "a b-c_1"}, {"微信", "a\n"}},
  };
  for (const auto& [rule, valid, invalid] : rules) {
    for (const char* text : valid) EXPECT_TRUE(rule(text)) << text;
    for (const char* text : invalid) EXPECT_FALSE(rule(text)) << text;
  }
}

}  // namespace
