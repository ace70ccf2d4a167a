#pragma once

#include <string>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {

/// The game's tables, read once for each test program. To change fields for one test use ChangedFields.
inline ConfigReader& testConfig() {
  static ConfigReader config;
  return config;
}
inline const Strings& testStrings() {
  static const Strings strings;
  return strings;
}

/// Changes fields of testConfig() for one test. The destructor restores them, because the next test reads the same
/// tables.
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

/// The usual quality of heroes at a level. Only certain numbers are rows of "HeroQualityGrade".
inline int usualQuality(std::int64_t level) { return level < 20 ? 20 : level < 30 ? 22 : level < 50 ? 33 : 40; }

}  // namespace qel
