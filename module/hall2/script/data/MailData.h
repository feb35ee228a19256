// The mailbox as the server told it last: personal mails and notices. What wants attention is read
// from the mails themselves.
#pragma once

#include <array>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class MailData : public Object {
 public:
  MailData();

  Signal<> changed;

  void setMails(const Value& mails);  // all there are
  void handleNewMailMsg(const Value& mails);
  void handleOperationMailMsg(const Value& reply);  // read, or its reward taken
  void mailShipData(const Value& reply);            // a prize is on its way

  const Value& getMails() const { return boxes_[0]; }
  const Value& getMailNotice() const { return boxes_[1]; }
  const Value& getMail(int64_t id) const;  // null when there is none
  bool isdownMail() const { return downloaded_; }
  void checkMails();  // drops those whose time has run out, which it does by itself, too

  // New and only to be read, or with something that was not taken.
  static bool wantsAttention(const Value& mail);
  static bool isOver(const Value& mail);
  int rednum() const;

  void resetData();

 private:
  void raise(const Value& ids, int64_t state);
  void announce(bool red);

  std::array<Value, 2> boxes_;  // by kind
  bool downloaded_ = false, isRed_ = false;
};
