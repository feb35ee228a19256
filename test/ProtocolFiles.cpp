// Each protocol module has its messages in a .proto file and their numbers in an .ids file. The
// requests and replies in the code have to be among them.
#include <google/protobuf/descriptor.pb.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "engine/codec/MessageTable.h"
#include "engine/codec/Protobuf.h"
#include "engine/core/Text.h"
#include "module/config/Paths.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/room/Room.h"
#include "module/sdk/pb/Tips.h"
#include "test/EngineFixture.h"

namespace {

// Checks the message files of the modules against each other and against the code that uses them.
// Most tests list the module folder, pick files by their ending and look their names up in a
// MessageTable. The tests for handlers and requests share messages(), which turns the numbered
// names into those that the code uses. Others check item numbers, how missing fields are decoded,
// and which text belongs to a reply.
class ProtocolFiles : public EngineFixture {
 protected:
  // Returns all messages with this ending, by the names that the code uses: mail_info for
  // MAIL_INFO_REQC.
  static std::set<std::string, std::less<>> messages(std::string_view kind) {
    // RequestsInCodeExist and RoomHandlersAreForExistingMessages set the search paths only through
    // this call, so it has to come before the first use of files() and paths().
    setSearchPaths();
    // The transparent comparison lets contains() take a string_view, as the room's handler names
    // are, without making a string.
    std::set<std::string, std::less<>> found;
    for (const std::string& ids : files().list(paths().moduleFolder)) {
      if (!ids.ends_with(".ids")) continue;
      // The table takes a path relative to the module folder. The tests pass it paths that end
      // with .ids, .proto or .tips.
      const MessageTable table(ids.substr(paths().moduleFolder.size()));
      // The kind includes its underscore: without the 5 characters of _REQC, the 14 of
      // MAIL_INFO_REQC become MAIL_INFO, then mail_info.
      for (const auto& [id, name] : table.nameById())
        if (name.ends_with(kind)) found.insert(lower(name.substr(0, name.size() - kind.size())));
    }
    return found;
  }
};

// Compares both directions at once: a message without a number and a number without a message make
// the two collections differ.
TEST_F(ProtocolFiles, EveryMessageHasOneNumber) {
  setSearchPaths();
  // Multisets also notice a name that is numbered twice but written once. The set of numbers is
  // outside the loop, because a number must be unique across all modules, not just within one.
  std::multiset<std::string> numbered, written;
  std::set<int> numbers;
  for (const std::string& protocol : files().list(paths().moduleFolder)) {
    if (!protocol.ends_with(".proto")) continue;
    const MessageTable messages(protocol.substr(paths().moduleFolder.size()));
    for (const auto& [id, name] : messages.nameById()) {
      numbered.insert(name);
      EXPECT_TRUE(numbers.insert(id).second) << id << " has two messages, one is " << name;
    }
    // A line such as "message MAIL_INFO_REQC {" gives the name as its second word. Helper types
    // with other endings are skipped, as they need no number.
    for (const std::string& line : split(files().read(protocol).value(), "\n"))
      if (const auto words = split(line, " "); words[0] == "message")
        if (words[1].ends_with("_REQC") || words[1].ends_with("_ACKC")) written.insert(words[1]);
  }
  // If the listing found no files, both collections would be empty and equal. This minimum makes
  // that case fail.
  EXPECT_GT(numbered.size(), 1000u);
  EXPECT_EQ(numbered, written);
}

// All names of one item are on consecutive lines. Otherwise two items have the same number.
TEST(Numbers, EachIsForOneItem) {
  // Returns the first name whose number was already used by an earlier group, or an empty text.
  // For the numbers 5, 5, 7, 5 it returns the name of the last one: 7 ended the group of 5.
  const auto isMixedUp = [](const auto& names) {
    std::set<int> previousNumbers;
    int lastNumber = 0;
    for (const auto& [name, number] : names) {
      // The number is only inserted when it differs from the line before, so several names in a
      // row can share it.
      if (number != lastNumber && !previousNumbers.insert(number).second) return std::string(name);
      lastNumber = number;
    }
    return std::string();
  };
  EXPECT_EQ(isMixedUp(Grow::kNames), "");
  EXPECT_EQ(isMixedUp(FishType::kNames), "");
}

// A missing number is 0, unless its field is marked as optional.
TEST_F(ProtocolFiles, FieldsThatStayUnchangedAreOptional) {
  setSearchPaths();
  // The type has to be the first word of the line. So "int64 gold = 2;  // absent: unchanged"
  // matches and is reported, but the same line after "optional" doesn't.
  const std::regex stays("^ *u?int(32|64) .*absent: .*(as before|unchanged|stays|keep).*");
  for (const std::string& protocol : files().list(paths().moduleFolder)) {
    if (!protocol.ends_with(".proto")) continue;
    const std::string text = files().read(protocol).value();
    EXPECT_NE(text.find("syntax = \"proto3\";"), text.npos)
        << protocol << " must use proto3, which can mark fields as optional";
    for (const std::string& line : split(text, "\n"))
      EXPECT_FALSE(std::regex_match(line, stays))
          << protocol << ": mark this field as optional:" << line;
  }
}

// In proto2 all fields are optional, so this doesn't say which ones stay unchanged.
TEST_F(ProtocolFiles, Proto2UpdateTakesMarksOfPackage) {
  // Turns the package's own descriptors into a proto2 version, installs them as an update, and
  // decodes with them.
  setSearchPaths();
  const std::string file = "kelpora/res/pb/PBkvor.pb";
  google::protobuf::FileDescriptorSet set;
  ASSERT_TRUE(set.ParseFromString(files().read(file).value()));
  for (auto& proto : *set.mutable_file()) {
    // A descriptor without a syntax counts as proto2.
    proto.clear_syntax();
    for (auto& message : *proto.mutable_message_type()) {
      message.clear_oneof_decl();  // this is how proto3 marks optional fields
      for (auto& field : *message.mutable_field()) {
        // The index points into the list of oneofs that was just cleared, so it has to go as well.
        field.clear_oneof_index();
        field.clear_proto3_optional();
      }
    }
  }
  // The update must be in place before loadTypes() looks for the file.
  files().write("update/module/" + file, set.SerializeAsString());
  Protobuf types;
  ASSERT_TRUE(types.loadTypes(file));
  // No bytes are a valid message in which every field is missing. So the result shows only what
  // the decoder fills in by itself.
  const auto decodeEmpty = [&](const char* message) {
    return types.decode(std::string("com.vq.proto.") + message, "", Protobuf::ZeroFields::Omitted);
  };
  EXPECT_EQ(describe(*decodeEmpty("KVOR_BULLET_CREATE_ACKC")), "{seat: 0, bulletId: 0, angle: 0}");
  EXPECT_EQ(describe(*decodeEmpty("KVOR_WORLD_BOSS_START_ACKC")), "{}");
}

// In a .tips file, a line without indentation names a reply, and the indented lines are skipped
// here. The name mail_info is looked up as MAIL_INFO_ACKC.
TEST_F(ProtocolFiles, TipsBelongToRepliesOfTheirModule) {
  setSearchPaths();
  for (const std::string& tips : files().list(paths().moduleFolder)) {
    if (!tips.ends_with(".tips")) continue;
    const MessageTable messages(tips.substr(paths().moduleFolder.size()));
    for (const std::string& line : split(files().read(tips).value(), "\n"))
      if (!line.starts_with(' ') && !line.empty() && !messages.idOf(upper(line) + "_ACKC"))
        ADD_FAILURE() << tips << " has texts for a reply that its module doesn't have: " << line;
  }
}

// Message managers check their own messages, see BaseMsg::on().
TEST_F(ProtocolFiles, RoomHandlersAreForExistingMessages) {
  auto replies = messages("_ACKC");
  // The set compares exact letters, so a name in capitals must be added in capitals.
  replies.insert({"disconnect", "forground", "KVOR_GOLD_FISH_CLEAR"});  // sent by the program
  for (const std::string_view name : Room::handledMessages())
    EXPECT_TRUE(replies.contains(name))
        << name << " is handled by the room, but no server sends it";
}

TEST_F(ProtocolFiles, RequestsInCodeExist) {
  auto requests = messages("_REQC");
  requests.insert({"read_mail", "get_mail", "del_mail"});  // aliases
  int calls = 0;
  // Searches the source text itself, so a wrong name is found even if no test runs that call.
  for (const auto& file : std::filesystem::recursive_directory_iterator(paths().moduleFolder)) {
    if (file.path().extension() != ".cpp") continue;
    std::ifstream source(file.path());
    std::string code, word;
    while (source >> word) code += word;  // without line breaks and spaces
    // Each pattern ends with the opening quote. So only names written directly in the call are
    // checked, not those passed in a variable.
    for (const std::string_view call : {"cmd(\"", "loadFromServer(*this,\"", "askServer(*this,\"",
                                        "claim(*this,\"", "claimReward(\"", "askForDraw(*this,{\"",
                                        ".request=\"", ".claimRequest=\"", ".openRequest=\""})
      for (size_t position = code.find(call); position != code.npos;
           position = code.find(call, position + 1), ++calls) {
        // In cmd("mail_info") the pattern has 5 characters, so the name starts 5 after the match
        // and ends before the next quote.
        const size_t name = position + call.size();
        const std::string request = code.substr(name, code.find('"', name) - name);
        EXPECT_TRUE(requests.contains(request))
            << request << " is no request, but is used in " << file.path();
      }
  }
  // If a function is renamed, its pattern matches nothing and checks nothing. The minimum makes a
  // large loss of matches visible.
  EXPECT_GT(calls, 210);
}

TEST_F(ProtocolFiles, TipDependsOnResultCode) {
  setSearchPaths();
  const TipTable tips("hall2/res/pb/PBEca.pb");
  // The code alone doesn't decide: result 1 has different texts for couponType 4 and 2. For the
  // unknown code 99 the text is empty, unless the reply brings its own in msg.
  const std::pair<Value, const char*> replies[] = {
      {{{"result", 0}}, "热门大奖兑换后，请在邮件中查收！"},
      {{{"result", 2}, {"couponType", 2}}, "兑换活动已经结束"},
      {{{"result", 1}, {"couponType", 4}}, "未找到相关奖券兑换ID"},
      {{{"result", 1}, {"couponType", 2}}, "未找到相关兑换物品"},
      {{{"result", 3}, {"couponType", 2}}, "您的红包不足，无法兑换"},
      {{{"result", 99}}, ""},
      {{{"result", 99}, {"msg", "no"}}, "no"}};
  for (const auto& [reply, tip] : replies)
    EXPECT_EQ(tips.text("coupon_exchange_goods", reply), tip) << describe(reply);
  EXPECT_EQ(TipTable("hall2/res/pb/PBActive.pb").text("active_charge_torpedo", {}),
            "活动数据获取失败！")
      << "This is the text for a reply that can't be decoded.";
  EXPECT_EQ(TipTable("hall2/res/pb/PBHall.pb").text("player_logo_update", {{"result", 0}}), "")
      << "The server omits an empty text.";
}

}  // namespace
