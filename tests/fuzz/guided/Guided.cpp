#include "fuzz/guided/Guided.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <iostream>

#include "common/Digest.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "fuzz/Fuzz.h"

namespace qel {

void require(bool holds, std::string_view what) {
  if (holds) return;
  std::cerr << "Not so: " << what << std::endl;
  std::abort();
}

}  // namespace qel

extern "C" {

std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t most);

/// The first argument is the folder where the fuzzer keeps its inputs.
int LLVMFuzzerInitialize(int* count, char*** arguments) {
  qel::Log::setSink([](auto, auto, auto) {});
  const std::string folder = *count > 1 ? (*arguments)[1] : "";
  if (std::filesystem::is_directory(folder))
    for (const std::string& seed : qel::seeds()) qel::writeFile(folder + "/" + qel::sha256(seed), seed);
  return 0;
}

int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  qel::tryOut({reinterpret_cast<const char*>(data), size});
  return 0;
}

/// Damages JSON by its members more often than by its bytes, or most of it could no longer be read.
std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t most, unsigned) {
  static qel::Fuzz& fuzz = *new qel::Fuzz;
  const qel::JsonResult read = qel::parseJson({reinterpret_cast<const char*>(data), size});
  if (read && fuzz.randomBelow(5)) {
    const std::string text = qel::writeJson(fuzz.damaged(read.value));
    if (text.size() <= most) return static_cast<std::size_t>(std::ranges::copy(text, data).out - data);
  }
  return LLVMFuzzerMutate(data, size, most);
}

/// Joins two lists, such as the steps of two sessions.
std::size_t LLVMFuzzerCustomCrossOver(const std::uint8_t* data, std::size_t size, const std::uint8_t* other,
                                      std::size_t otherSize, std::uint8_t* joined, std::size_t most, unsigned) {
  qel::Value list = qel::parseJson({reinterpret_cast<const char*>(data), size}).value;
  const qel::Value more = qel::parseJson({reinterpret_cast<const char*>(other), otherSize}).value;
  if (!list.isList() || !more.isList()) return 0;
  for (const qel::Value& one : more.items()) list.push(one);
  const std::string text = qel::writeJson(list);
  return text.size() > most ? 0 : static_cast<std::size_t>(std::ranges::copy(text, joined).out - joined);
}
}
