#pragma once

#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Texts and the numbers in them. Lengths and positions count characters (code points), unless they say bytes.
namespace kt {

template <class T>
concept WholeNumber = std::is_integral_v<T> || std::is_enum_v<T>;

// One argument of `strf`: a whole number, a real or a text.
class FormatArg {
public:
    template <WholeNumber T> FormatArg(T value) : _kind(WHOLE), _whole(static_cast<long long>(value)) {}
    FormatArg(double value) : _kind(REAL), _real(value) {}
    FormatArg(std::string_view value) : _kind(TEXT), _text(value) {}
    FormatArg(const std::string& value) : _kind(TEXT), _text(value) {}
    FormatArg(const char* value) : _kind(TEXT), _text(value) {}

    enum Kind { WHOLE, REAL, TEXT };
    Kind kind() const { return _kind; }
    long long whole() const; // a real is cut towards zero; a text is 0
    double real() const;
    std::string text() const; // a real has the fewest digits that read back as it

private:
    Kind _kind;
    long long _whole = 0;
    double _real = 0;
    std::string_view _text;
};

std::string format_args(std::string_view format, std::span<const FormatArg> args);

// Formats as printf does, with %d %s %f %x %c %%, flags, width and precision. Arguments are checked: a real given to
// %d loses its fraction, anything may stand for %s, and a missing argument prints nothing. Halves round away from zero,
// and what rounds to zero has no minus sign.
template <class... Args> std::string strf(std::string_view format, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) {
        return format_args(format, {});
    } else {
        const FormatArg list[] = {FormatArg(args)...};
        return format_args(format, list);
    }
}

// Halves go away from zero, at any number of decimals: 0.25 at one decimal is 0.3.
double round_half_away(double value, int decimals = 0);
// "1,234,567"
std::string thousands(long long value);
std::string_view roman(int number); // "IV", from 1 to 10

int char_count(std::string_view text);
std::string first_chars(std::string_view text, int count); // the whole text when it is shorter
std::string to_upper(std::string_view text);
std::string to_lower(std::string_view text);
std::string capitalized(std::string_view text); // "garden_gate one" gives "Garden Gate One"
std::string trimmed(std::string_view text); // without white space at both ends
std::string replaced(std::string text, std::string_view what, std::string_view with);
std::vector<std::string> split(std::string_view text, std::string_view separator);
std::string joined(std::span<const std::string> parts, std::string_view separator);
bool contains_ignoring_case(std::string_view text, std::string_view part);

// Below 0 when `a` comes first. Ignores case; runs of digits compare as numbers.
int natural_compare(std::string_view a, std::string_view b);

// Steps through a text by its bytes, from one character to the next: where the character of this byte begins, and where
// it ends. At the end of the text both stay there.
size_t char_start(std::string_view text, size_t byte);
size_t char_end(std::string_view text, size_t byte);

// The code points of a text; broken UTF-8 reads as U+FFFD.
std::u32string code_points(std::string_view text);
std::string to_utf8(char32_t character);
std::string to_utf8(std::u32string_view characters);
// The same text with every broken sequence replaced, so that it can be written to a file.
std::string valid_utf8(std::string_view text);

// Lets texts be looked up in unordered containers by `std::string_view`.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
};

} // namespace kt
