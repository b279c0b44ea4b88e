/*
 * Turns prices between text and whole millionths, so that no float rounds them on the way.
 */
#include "economy/Price.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Describe.h"
#include "library/AmountText.h"

constexpr int64_t whole = 1'000'000;
// Nine digits times a million stay near 10^15, well within int64_t.
constexpr size_t mostDigits = 9;  // before the point

uint32_t Price::Hundredths() const { return static_cast<uint32_t>(millionths / (whole / 100)); }

std::string Price::ToText() const {
  // Half a hundredth is added before the division: 1.155 is 1,155,000, plus 5,000 makes 1,160,000,
  // so "1.16".
  const int64_t hundredths = (millionths + whole / 200) / (whole / 100);
  return fmt::format("{}.{:02}", hundredths / 100, hundredths % 100);
}

std::string Price::Shown() const {
  std::string text = ToText();
  return text.replace(text.find('.'), 1, App::State<AmountStyle>().point);
}

Price ReadPrice(const std::string& text) {
  // A text without a point gets "0" as its fraction, but "4." and ".5" are refused, since both
  // parts need a digit.
  const size_t point = std::min(text.find('.'), text.size());
  std::string digits = text.substr(0, point);
  std::string rest = point < text.size() ? text.substr(point + 1) : "0";
  const auto isNumber = [](const std::string& part, size_t most) {
    return !part.empty() && part.size() <= most &&
           part.find_first_not_of("0123456789") == part.npos;
  };
  if (!isNumber(digits, mostDigits) || !isNumber(rest, 6)) {
    throw std::runtime_error("\"" + text + "\" is no price, like \"4.99\"");
  }
  // Zeros on the right make millionths: "5" becomes "500000", so "1.5" is 1,500,000.
  rest.resize(6, '0');
  return {std::stoll(digits) * whole + std::stoll(rest)};
}

void Read(Reader& reader, Price& price) {
  const std::string text = ReadText(reader);
  try {
    price = ReadPrice(text);
  } catch (const std::runtime_error& error) {
    Fail(reader, error.what());
  }
}
void Write(Writer& writer, const Price& price) { Write(writer, price.ToText()); }
