#pragma once

#include <string>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {

/// The shipped tables and texts, read once a test program. Whoever needs a field otherwise asks for ChangedFields.
inline ConfigReader& testConfig() {
  static ConfigReader config;
  return config;
}
inline const Strings& testStrings() {
  static const Strings strings;
  return strings;
}

/// Fields of testConfig() as a test needs them. When this goes they are as they were: the next test reads them, too.
///
///   const ChangedFields dear("HeroQualityUp", "10", "Cost", json(R"([{"id": "IR_Gold", "amount": 90000}])"));
class ChangedFields {
 public:
  ChangedFields() = default;
  ChangedFields(std::string table, std::string id, std::string key, Value value) {
    set(std::move(table), std::move(id), std::move(key), std::move(value));
  }
  ~ChangedFields() {
    for (; !_before.empty(); _before.pop_back()) {
      Field& field = _before.back();
      testConfig().setField(field.table, field.id, field.key, std::move(field.value));
    }
  }
  ChangedFields(const ChangedFields&) = delete;
  ChangedFields& operator=(const ChangedFields&) = delete;

  void set(std::string table, std::string id, std::string key, Value value) {
    const Value before = testConfig().getDataByNameIdAndKey(table, id, key);
    testConfig().setField(table, id, key, std::move(value));
    _before.push_back({std::move(table), std::move(id), std::move(key), before});
  }

 private:
  struct Field {
    std::string table, id, key;
    Value value;
  };
  std::vector<Field> _before;
};

/// The paint that heroes of a level usually wear: not every number is a row of "HeroQualityGrade".
inline int usualQuality(std::int64_t level) { return level < 20 ? 20 : level < 30 ? 22 : level < 50 ? 33 : 40; }

}  // namespace qel
