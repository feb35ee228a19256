// The lobby: its views and the ways to open them.
#pragma once

#include "module/public/script/mvc/AppBase.h"

enum class Topic;

class Hall : public AppBase {
 public:
  Hall();

  void showLobby();
  void showLogin();  // leaves whatever is played and forgets the player

  // What buttons, adverts and tasks lead to, by the name of its opener: "showShop". A row in
  // res/json/openers.json says what that is, Openers.cpp where it may lead instead. The arguments
  // are the view's. Gives the view, or null when nothing opened.
  ViewBase* open(std::string_view opener, const Value& arguments = {}, Node* parent = nullptr);
  // The same in place of the view that leads there.
  void openInstead(ViewBase& view, std::string_view opener, const Value& arguments = {});
  // The same for what adverts and activities name: "shop" with the kind of goods, "game" with its
  // id.
  void showAdJump(std::string_view kind, const Value& argument = {});
  // The screen of a topic, with the server's reply about it.
  void showTopic(Topic topic, const Value& reply);

  // What the player received, {growId, value} each, over everything else. Titles, frames and wings
  // among it are put on. It closes by itself. "onClosed" runs however it goes, to free and to file
  // things; "next", which may open something, only when it was not taken away. Both are dropped
  // with their owner.
  void show_RewardList(const Value& items, const Object* owner = nullptr,
                       std::function<void()> onClosed = {}, std::function<void()> next = {});

  // --- Downloads and games ---
  // Whoever downloads a package. Until it is here, the lobby opens little else.
  Weak<const Object> download;
  bool mustWait() const;  // for that; the player is told

  bool takeClick();  // the entries of games take one tap a second between them

 private:
  ViewBase* show(const std::string& view, const Value& title, const Value& arguments,
                 Node* parent = nullptr, int order = 0);

  const Value openers_;
  double nextClick_ = 0;  // by the steady clock
};

Hall& hall();
