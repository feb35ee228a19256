// The lobby application: opens the lobby's views by name.
#pragma once

#include "module/public/script/mvc/AppBase.h"

enum class EventTopic;

class Hall : public AppBase {
 public:
  Hall();

  void showLobby();
  void showLogin();  // disconnects, ends the current game and resets the player's data

  // Opens the window with this name, such as "showShop". Buttons, adverts and tasks use these
  // names. res/json/openers.json maps them to views; Openers.cpp has the cases in which another
  // view opens instead, or none. The arguments are passed to the view. Returns the view, or null if
  // nothing was opened.
  ViewBase* open(std::string_view windowName, const Value& arguments = {}, Node* parent = nullptr);
  // Closes `view` first, then does the same.
  void openInstead(ViewBase& view, std::string_view windowName, const Value& arguments = {});
  // Opens the target of an advert or activity. `kind` is the server's name for it. The argument
  // depends on the kind: for "shop" the type of goods, for "game" the game's id.
  void showAdJump(std::string_view kind, const Value& argument = {});
  void showTaskJump(int jumpId);  // the same for the button of an unfinished task
  // Opens the screen of a timed topic (see TopicData.h) with the server's reply about it.
  void showTopic(EventTopic topic, const Value& reply);

  // Shows the items that the player received, {growId, value} each, on top of all other views. The
  // view closes by itself after some seconds. Also equips new head frames, and a title or wings if
  // the player wears none.
  //
  // `onClosed` runs in any case when the view has gone: use it to clean up or save. `openNext` may
  // open another view: it runs only if the view closed normally, not if other code removed it or
  // the scene changed. Neither runs if `owner` no longer exists.
  void show_RewardList(const Value& items, const Object* owner = nullptr,
                       std::function<void()> onClosed = {}, std::function<void()> openNext = {});

  // --- Downloads and games ---
  // The object that is downloading a package. Meanwhile most windows can't be opened.
  Weak<const Object> downloader;
  bool warnIfDownloading() const;  // true during a download; also shows the player a message

  bool acceptGameTap();  // true at most once a second, for taps on all games together

 private:
  ViewBase* show(const std::string& viewName, const Value& title, const Value& arguments,
                 Node* parent = nullptr, int zOrder = 0);

  const Value openersFile_;
  double nextGameTapAllowedAt_ = 0;  // seconds of the steady clock
};

Hall& hall();
