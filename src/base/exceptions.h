#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace velkor {

// Kinds of failure that recur across the system. `std::throw_with_nested` keeps the cause of one that is thrown on.

/// A configuration value, name or document that the code cannot use.
class ConfigException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// An asset bundle that is needed and fails to load.
class MissingBundleException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// A server reply that cannot be interpreted.
class ServerResponseParseException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// A server reply of an unexpected shape.
class UnexpectedResponseException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// A configured view that cannot be found.
class ViewNotFoundException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// What an error says, with its causes: "Could not open the shop: Invalid bundle 'shop'."
std::string MessageOf(const std::exception& error);
std::string MessageOf(const std::exception_ptr& error);

}  // namespace velkor
