#pragma once
// Everything that the engine or the game throws: one family below Error, told apart by class.
#include <stdexcept>
#include <string>

class Error : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// A caller passed something unusable; Parameter() names it.
class ArgumentError : public Error {
 public:
  explicit ArgumentError(std::string parameter, const std::string& message = {});
  const std::string& Parameter() const { return _parameter; }

 private:
  std::string _parameter;
};

class RangeError : public ArgumentError {
  using ArgumentError::ArgumentError;
};
class NullArgumentError : public ArgumentError {
  using ArgumentError::ArgumentError;
};

class InvalidOperationError : public Error {
  using Error::Error;
};
class DisposedError : public InvalidOperationError {
  using InvalidOperationError::InvalidOperationError;
};
class NotSupportedError : public Error {
  using Error::Error;
};
class InvalidCastError : public Error {
  using Error::Error;
};
class KeyNotFoundError : public Error {
  using Error::Error;
};
class FormatError : public Error {
  using Error::Error;
};
class TypeLoadError : public Error {
  using Error::Error;
};
class ApplicationError : public Error {
  using Error::Error;
};

// A reference was used that is empty, or whose target is gone.
class MissingObjectError : public Error {
  using Error::Error;
};
class NullReferenceError : public MissingObjectError {
  using MissingObjectError::MissingObjectError;
};

class IoError : public Error {
  using Error::Error;
};
class FileNotFoundError : public IoError {
  using IoError::IoError;
};
