#include "common/Edition.h"

#include <cstdlib>

#include "common/File.h"

namespace qel {

const int kEdition = QEL_EDITION;

bool isOurEdition(const std::string& dataFolder) {
  return std::atoi(readFile(dataFolder + "/edition").value_or("").c_str()) == kEdition;
}

}  // namespace qel
