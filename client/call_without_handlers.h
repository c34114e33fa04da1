#pragma once

namespace velkor {

/// An error that leaves the function meets no handler of the callers, so the program ends where it was thrown, and a
/// crash report has the whole stack. `noexcept` would unwind the stack first.
void CallWithoutHandlers(void (*function)(void*), void* argument);

}  // namespace velkor
