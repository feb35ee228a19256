// The entries of a centre, as the server lists them: the activity centre has one store, the
// newcomer centre another. An entry is {id, type, redPoint, starttime, endtime, …}; two of one type
// are told apart by their ids.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ActiveData : public Object {
 public:
  explicit ActiveData(std::string button) : button_(std::move(button)) {}

  Signal<> changed;
  Signal<int, const Value&> told;  // a page's record, unasked, with the type of its entry

  void setEntries(const Value& entries);  // all there are
  const Value& getEntries() const { return entries_; }

  // Red dots: the button of the lobby wears one while any entry does.
  void setRedPoint(const Value& entry, bool on);
  void setPushRedPointState(int type);  // something new, the server says

  // What a page was told last. It opens with that for a few seconds more.
  void saveData(const Value& entry, const Value& reply);
  const Value& getSaveData(const Value& entry) const;  // null when there is nothing, or it is old

  void resetData();

 private:
  void light(size_t index, bool on);
  void announce();

  std::string button_;
  Value entries_ = Value::list();
  Value saved_ = Value::record();  // {time, reply} by entry
};
