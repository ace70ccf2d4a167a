/*
 * Pairs three custom data opcodes with parameters that fit them, in a HonestRequests object built
 * at program start.
 */
#include "protocol/ResultCode.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

const HonestRequests kRequests({
    {kRequestGetCustomData, "{}"},
    {kRequestSaveCustomData, R"({"data": {"seen": 1}})"},
    {kRequestDeleteCustomData, R"({"keys": ["seen"]})"},
});

}  // namespace
}  // namespace qel
