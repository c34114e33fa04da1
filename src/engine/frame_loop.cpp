/*
 * Moves the clock before anything else, so that the frame's listeners and tasks already run at the
 * new time.
 */
#include "engine/frame_loop.h"

namespace velkor {

void FrameLoop::Run(double seconds) {
  clock_.Advance(seconds);
  Dispatch(FrameStep::Input);
  Dispatch(FrameStep::Network);
  Dispatch(FrameStep::Update);
  tasks_.Run();
  Dispatch(FrameStep::Animation);
  Dispatch(FrameStep::LateUpdate);
  Dispatch(FrameStep::Draw);
  tasks_.RunEndOfFrame();
  Dispatch(FrameStep::Free);
  tasks_.FreeAll();
}

}  // namespace velkor
