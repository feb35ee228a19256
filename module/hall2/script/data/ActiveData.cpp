/*
 * Keeps the entries of one activity centre and the latest replies for their pages. New entries and
 * changed red dots end in announceChange(), which first updates the dot of the centre's button and
 * then emits `changed`. Cached replies are stored without a signal.
 */
#include "module/hall2/script/data/ActiveData.h"

#include <algorithm>

#include "module/hall2/script/data/RedManager.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr double kMaxReplyAgeSeconds = 15;

// Joins both fields, for example "3/7", because an id alone may occur under another type.
std::string keyOf(const Value& entry) {
  return entry["type"].toText() + "/" + entry["id"].toText();
}

}  // namespace

void ActiveData::setEntries(const Value& entries) {
  entries_ = Value::list();
  for (Value entry : entries) {
    entry.setSchema(nullptr);  // no error if an entry lacks a field
    entries_.push(std::move(entry));
  }
  announceChange();
}

void ActiveData::setRedPoint(const Value& entry, bool hasRedDot) {
  for (size_t i = 0; i < entries_.size(); ++i)
    if (keyOf(entries_[i]) == keyOf(entry)) return setEntryRedDot(i, hasRedDot);
}

// Only the first entry of this type gets the dot, since the call names no id.
void ActiveData::setPushRedPointState(int entryType) {
  for (size_t i = 0; i < entries_.size(); ++i)
    if (entries_[i]["type"] == entryType) return setEntryRedDot(i, true);
}

void ActiveData::setEntryRedDot(size_t index, bool hasRedDot) {
  // Without a real change nothing is announced, so listeners aren't woken for nothing.
  if ((entries_[index]["redPoint"] == 1) == hasRedDot) return;
  entries_.at(index).set("redPoint", int(hasRedDot));
  announceChange();
}

void ActiveData::announceChange() {
  redManager().updateRedState(buttonKey_, std::ranges::any_of(entries_, [](const Value& entry) {
                                return entry["redPoint"] == 1;
                              }));
  changed();
}

void ActiveData::saveData(const Value& entry, const Value& reply) {
  cachedReplies_.set(keyOf(entry), {{"time", VQTimeUtil::getCurrentSecond()}, {"reply", reply}});
}

const Value& ActiveData::getSaveData(const Value& entry) const {
  static const Value none;
  const Value& replyAndTime = cachedReplies_[keyOf(entry)];
  const double ageSeconds = VQTimeUtil::getCurrentSecond() - replyAndTime["time"].toDouble();
  // A reply that is exactly 15 seconds old still counts. The result refers to the cache itself, so
  // saveData() for the same entry replaces it.
  return replyAndTime && ageSeconds <= kMaxReplyAgeSeconds ? replyAndTime["reply"] : none;
}

void ActiveData::resetData() {
  entries_ = Value::list();
  cachedReplies_ = Value::record();
  changed();
}
