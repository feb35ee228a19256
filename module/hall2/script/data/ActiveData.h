// The entries of an activity centre. The activity centre and the newcomer centre have a store each.
// An entry is {id, type, redPoint, starttime, endtime, …}. Two entries of the same type have
// different ids.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ActiveData : public Object {
 public:
  explicit ActiveData(std::string buttonKey) : buttonKey_(std::move(buttonKey)) {}

  Signal<> changed;
  // A page's record that was sent without a request. The first argument is the type of its entry.
  Signal<int, const Value&> unrequestedRecordReceived;

  void setEntries(const Value& entries);  // replaces all entries
  const Value& getEntries() const { return entries_; }

  // Red dots. The centre's button in the lobby has one if any entry has one.
  void setRedPoint(const Value& entry, bool hasRedDot);
  void setPushRedPointState(int entryType);  // the server reports something new

  // The last reply for a page. For some seconds the page opens with it.
  void saveData(const Value& entry, const Value& reply);
  const Value& getSaveData(const Value& entry) const;  // null if there is none or it is too old

  void resetData();

 private:
  void setEntryRedDot(size_t index, bool hasRedDot);
  void announceChange();

  std::string buttonKey_;
  Value entries_ = Value::list();
  Value cachedReplies_ = Value::record();  // {time, reply} by entry
};
