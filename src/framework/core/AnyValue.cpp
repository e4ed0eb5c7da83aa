/*
 * Defines the constructors that sort each argument into one of the variant's kinds, and the copy
 * and move operations. An `int` is widened, so that whole numbers are always found with
 * `As<int64_t>()`.
 */
#include "framework/core/AnyValue.h"

AnyValue::AnyValue() = default;
AnyValue::AnyValue(bool value) : Value(value) {}
AnyValue::AnyValue(int value) : Value(int64_t{value}) {}
AnyValue::AnyValue(int64_t value) : Value(value) {}
AnyValue::AnyValue(double value) : Value(value) {}
// Without this overload, a string literal would convert to `bool`.
AnyValue::AnyValue(const char* value) : Value(std::string(value)) {}
AnyValue::AnyValue(std::string value) : Value(std::move(value)) {}
AnyValue::AnyValue(List value) : Value(std::move(value)) {}
AnyValue::AnyValue(Map value) : Value(std::move(value)) {}

AnyValue::AnyValue(const AnyValue& other) = default;
AnyValue::AnyValue(AnyValue&& other) noexcept = default;
AnyValue& AnyValue::operator=(const AnyValue& other) = default;
AnyValue& AnyValue::operator=(AnyValue&& other) noexcept = default;
AnyValue::~AnyValue() = default;
