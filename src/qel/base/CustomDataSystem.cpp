#include "qel/base/CustomDataSystem.h"

namespace qel {

namespace {

std::string fullKey(PrefixType prefix, std::string_view key) {
  constexpr const char* kPrefixes[] = {"global_", "story_", "guide_"};
  return kPrefixes[static_cast<int>(prefix)] + std::string(key);
}

}  // namespace

void CustomDataSystem::load(std::function<void()> done) {
  const auto answered = [this, done](const Value& answer) {
    if (answer["data"]["data"].isMap()) _values = answer["data"]["data"];
    done();
  };
  send(kRequestGetCustomData, Value::map(), answered, done);
}

Value CustomDataSystem::getValue(PrefixType prefix, std::string_view key, Value fallback) const {
  const Value* found = _values.find(fullKey(prefix, key));
  return found && !found->isNull() ? *found : fallback;
}

void CustomDataSystem::setValue(PrefixType prefix, std::string_view key, Value value, bool saveNow) {
  const std::string name = fullKey(prefix, key);
  _unsaved.set(name, value);
  _values.set(name, std::move(value));
  if (saveNow) save();
}

void CustomDataSystem::setValues(PrefixType prefix, const Value& values) {
  for (const auto& [key, value] : values.members()) setValue(prefix, key, value, false);
  save();
}

void CustomDataSystem::removeValue(PrefixType prefix, std::string_view key) {
  const std::string name = fullKey(prefix, key);
  _values.erase(name);
  _unsaved.erase(name);
  send(kRequestDeleteCustomData, Value::map({{"keys", Value::list({name})}}), {}, {}, Waiting::Hidden);
}

void CustomDataSystem::save() {
  if (_unsaved.empty()) return;
  const Value sent = std::exchange(_unsaved, Value::map());
  // After a failure these notes go with the next ones, unless they have changed or gone since.
  const auto keep = [this, sent] {
    for (const auto& [key, value] : sent.members())
      if (!_unsaved.contains(key) && _values.contains(key)) _unsaved.set(key, value);
  };
  // After GS_SERVER_ERROR nothing was saved, so these notes are sent again. After other refusals they aren't: they
  // would be refused again, and the next notes with them.
  const auto answered = [keep](const Value& answer) {
    if (answer["resCode"].integer() == GS_SERVER_ERROR) keep();
  };
  send(kRequestSaveCustomData, Value::map({{"data", sent}}), answered, keep, Waiting::Hidden);
}

}  // namespace qel
