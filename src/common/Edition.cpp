#include "common/Edition.h"

#include <cstdlib>
#include <stdexcept>

#include "common/File.h"

namespace qel {

const int kEdition = QEL_EDITION;

namespace {

int editionOf(const std::string& dataFolder) {
  return std::atoi(readFile(dataFolder + "/edition").value_or("").c_str());
}

}  // namespace

bool isOurEdition(const std::string& dataFolder) { return editionOf(dataFolder) == kEdition; }

void requireOurEdition(const std::string& dataFolder) {
  if (const int edition = editionOf(dataFolder); edition != kEdition)
    throw std::runtime_error("The game data in " + dataFolder + " come from " +
                             (edition < kEdition ? "an earlier" : "a newer") + " edition than this program");
  // Nearly every tool copies the file "whole" last. After an interrupted copy it is missing, or has the old edition.
  if (!isOurEdition(dataFolder + "/whole"))
    throw std::runtime_error("The game data in " + dataFolder + " were copied only in part");
}

}  // namespace qel
