// The base of every message manager: one protocol module, its requests by name and its replies.
// A request needs no code: its record goes out as it is, and the reply of the same name ends it.
// Managers say only where they differ.
//   on("mail_info", [](const Value& reply) { data().mail.setMails(reply["mails"]); });
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/pb/Tips.h"

class BaseMsg : public Object {
 public:
  explicit BaseMsg(std::string_view descriptorFile);
  ~BaseMsg() override;

  using Reply = std::function<void(const Value& reply)>;

  // The callback hears its reply once, unless its owner is gone. Of several that have asked, a
  // reply is for whoever's record it repeats, such as an id, or else for the one that has waited
  // longest, but not in vain; a screen that was opened again hears the older one's, too. What goes
  // out once is held back until then: see once().
  enum Sent { Freely, Once };
  void send(std::string_view request, Value record, const Object* owner, Reply reply,
            Sent sent = Freely);
  const std::map<std::string, int, std::less<>>& requests() const { return requests_; }
  bool handle(const Message& message);  // whether it knows such a message
  const TipTable tips;                  // what the player reads when the server answers so

  using Handler = std::function<void(const Value& record)>;
  using Builder = std::function<std::optional<Value>(const Value& given)>;

  void on(std::string_view reply, Handler handler);
  // The same for what the server may refuse: neither the handler nor the game hears of that then.
  // Whoever asked tells the player, see Ask.h; a message that only ever refuses, such as
  // fish_use_torpedo_fail, is told as it arrives.
  void onGranted(std::string_view reply, Handler handler);
  // For a reply whose callback has to wait or to be chosen: the handler calls answer() itself.
  void onThenAnswer(std::string_view reply, Handler handler);
  bool answer(std::string_view request, const Value& reply);  // whether somebody has waited for it
  // Makes the record that goes out from what the caller gives; nothing: nothing is sent.
  void build(std::string_view request, Builder builder);
  // Another name under which a message can be asked for.
  void alias(std::string_view request, std::string_view message);

  void toGame(std::string_view reply);  // it is news for the game in play, too
  void toGame();                        // and so is everything that has no handler

  // For what costs or claims something: the same request does not go out again over this line while
  // a reply may still come, whatever the player taps, or he would pay twice. All that ask() sends
  // is held back like that; this is for what goes out by cmd().
  void once(std::string_view request);

  // For what must reach the server even though the line is down: it is kept, see Outbox.h, until
  // that reply came. Where several can be under way, a field of both says which one is meant.
  void keep(std::string_view request, std::string_view reply, std::string_view field = {});

 private:
  struct Asked {
    double at;            // by the steady clock
    int line;             // over which it went out
    Value given, record;  // as it was asked for here, and as it went out
    Watch owner;
    Reply reply;                          // none: nobody waits, and it has a reply all the same
    bool isOnce;                          // the same is held back meanwhile
    bool isWithin(double seconds) const;  // it may still be answered
    bool isRepeatedBy(const Value& reply) const;
  };
  using Queue = std::vector<Asked>;  // the oldest first
  struct Action {
    Handler handler;
    bool answers = true, toGame = false, ifGranted = false;
  };

  bool hasReply(std::string_view name) const;
  // The same name; an error is logged where the protocol lacks it, since it would never be heard.
  std::string replyNamed(std::string_view name) const;
  std::string requestNamed(std::string_view name) const;
  Asked* underWay(std::string_view request, const Value& given);
  void await(std::string_view request, Asked asked);
  void tellUnanswered();
  static Queue::iterator askerOf(Queue& asked, const Value& reply);

  bool isForGame_ = false;
  std::map<std::string, int, std::less<>> requests_;
  std::map<int, std::string> replies_;
  std::map<std::string, Action, std::less<>> actions_;
  std::map<std::string, Builder, std::less<>> builders_;
  std::map<std::string, Queue, std::less<>> asked_;  // by request: what has no reply yet
  std::set<std::string> late_;                       // of which the log says so, or need not
  std::set<std::string, std::less<>> once_;
  struct Kept {
    std::string request, reply, field;
    std::string about(const Value& record) const {
      return field.empty() ? "" : record[field].toText();
    }
  };
  std::vector<Kept> kept_;
};
