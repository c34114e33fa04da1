/*
 * Turns an exception and the causes nested in it into one text, outermost first, the two overloads
 * calling each other until an error carries no further cause.
 */
#include "base/exceptions.h"

namespace velkor {

std::string MessageOf(const std::exception& error) {
  std::string message = error.what();
  const auto* nested = dynamic_cast<const std::nested_exception*>(&error);
  if (nested && nested->nested_ptr()) message.append(": ").append(MessageOf(nested->nested_ptr()));
  return message;
}

std::string MessageOf(const std::exception_ptr& error) {
  if (!error) return "no error";
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return MessageOf(e);
  } catch (...) {
    return "an error of unknown kind";
  }
}

}  // namespace velkor
