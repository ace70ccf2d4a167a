/*
 * Writes a lengthened copy of the English texts to a temporary folder and loads it as Strings.
 * This happens at the first call; later calls return the same object.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "common/File.h"
#include "common/Json.h"
#include "config/Strings.h"

namespace qel {

/// The game's texts, each half as long again, as they may be in other languages.
inline const Strings& longTexts() {
  static const Strings texts = [] {
    const std::string from = dataPath("text/en"), to = testing::TempDir() + "qel-long-texts";
    std::filesystem::remove_all(to);
    std::filesystem::create_directories(to);
    for (const std::string& file : listFolder(from)) {
      const Value texts = parseJson(readFile(from + "/" + file).value_or("{}")).value;
      Value longer = Value::map();
      for (const auto& [key, value] : texts.members()) {
        std::string text = value.text();
        const bool sentence = text.find(' ') != std::string::npos;
        // Counts down from half the size in bytes. A sentence of 24 bytes gains " eeeee eeeee",
        // which can wrap; a text without spaces gains only letters and stays one word.
        for (std::size_t more = text.size() / 2; more > 0; --more) text += sentence && more % 6 == 0 ? ' ' : 'e';
        longer.set(key, text);
      }
      writeFile(to + "/" + file, writeJson(longer));
    }
    return Strings(to);
  }();
  return texts;
}

}  // namespace qel
