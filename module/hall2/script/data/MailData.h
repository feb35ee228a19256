// The mailbox: mails to the player, and notices to all. Which mails need attention is determined
// from the mails themselves.
#pragma once

#include <array>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class MailData : public Object {
 public:
  MailData();

  Signal<> changed;

  void setMails(const Value& mails);  // replaces all mails
  void handleNewMailMsg(const Value& mails);
  void handleOperationMailMsg(const Value& reply);  // mails were read, or their rewards claimed
  void mailShipData(const Value& reply);            // a posted prize has a new state

  const Value& getMails() const { return mailsByKind_[0]; }
  const Value& getMailNotice() const { return mailsByKind_[1]; }
  const Value& getMail(int64_t id) const;                // null if there is none
  bool isdownMail() const { return areMailsReceived_; }  // since the login
  void checkMails();  // removes expired mails; also runs by itself

  // True if it is new and has no reward, or if its reward isn't claimed yet.
  static bool wantsAttention(const Value& mail);
  static bool isExpired(const Value& mail);
  int rednum() const;  // how many mails want attention

  void resetData();

 private:
  void raiseState(const Value& mailIds, int64_t state);
  void announceChange(bool hasRedDot);

  std::array<Value, 2> mailsByKind_;
  bool areMailsReceived_ = false, hasRedDot_ = false;
};
