#include "network/controllers/common_response_processor.h"

namespace velkor::network {

void CommonResponseProcessor::Process(const CommonResponseBlock& common, DateTime requestTime) {
  for (auto& step : steps_) step.Dispatch(common, requestTime);
}

}  // namespace velkor::network
