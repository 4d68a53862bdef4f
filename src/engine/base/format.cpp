/*
 * Expands templates in the style of printf from a list of typed arguments, and rounds reals in
 * decimal. `format_args` copies the plain text, `read_spec` turns what follows a "%" into a
 * `Spec`, and `write_arg` renders the next argument and hands it to `write_padded`. Reals go
 * through `Decimal`, where `round` has to come before `write`, since `write` just cuts off the
 * digits it isn't asked for. `round_half_away` takes the same path for a non-zero count of
 * decimals and then reads the digits back as a real.
 */
#include <charconv>
#include <cmath>
#include <cstring>

#include "engine/base/math.h"
#include "engine/base/text.h"

// Formatting of numbers. A real is rounded in the decimals that a person reads, not in the binary fraction below them.
namespace kt {

namespace {

// The shortest decimal number that reads back as the real: 0.d1d2d3… × 10^point.
struct Decimal {
    // Characters without a terminator; `count` says how many are valid. The shortest form of a
    // double has at most 17.
    char digits[24];
    int count = 0;
    // 12.5 is held as "125" with point 2, 0.05 as "5" with point -1.
    int point = 0;

    // The value must be finite, or the letters of "inf" would land among the digits. The sign is
    // dropped here, so callers put it back.
    explicit Decimal(double value) {
        char text[40];
        const char* end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
        const char* at = text;
        for (; at != end && *at != 'e'; ++at)
            if (*at != '.') digits[count++] = *at;
        // `from_chars` accepts a minus but no plus, so "e+" is skipped whole and "e-" just up to
        // its sign.
        if (at != end) at += at[1] == '+' ? 2 : 1;
        std::from_chars(at, end, point);
        // Scientific form has one digit before its point, this form has none: 1.25e1 becomes
        // 0.125e2.
        ++point;
        // Zero arrives as the digit "0". Without digits, `count > 0` means that something other
        // than zero is left.
        if (value == 0) count = point = 0;
    }

    // Keeps this many digits behind the decimal point.
    void round(int decimals) {
        // How many digits survive. 2.675 to 2 decimals keeps 3 of "2675"; the 5 behind them rounds
        // up to "268", though the binary value lies a little below the half.
        const int kept = point + decimals;
        if (kept >= count) return;
        // Below 0 even the first digit lies more than one place behind the last decimal, so the
        // result is zero: 0.004 to 1 decimal has kept = -1.
        const bool up = kept >= 0 && digits[kept] >= '5';
        count = std::max(kept, 0);
        if (!up) return;
        while (count > 0 && digits[count - 1] == '9') --count;
        if (count > 0) {
            ++digits[count - 1];
        } else {
            // Nothing but nines, or no digit kept at all: 9.99 to 1 decimal becomes "1" with point
            // 2, which is 10.0.
            digits[count++] = '1';
            ++point;
        }
    }

    // Positions outside the digits read as zero, which supplies both the zeros after the decimal
    // point in 0.05 and those at the end of 1200.
    char digit(int i) const { return i >= 0 && i < count ? digits[i] : '0'; }

    void write(std::string& to, int decimals) const {
        if (point <= 0) to += '0';
        for (int i = 0; i < point; ++i) to += digit(i);
        if (decimals > 0) to += '.';
        for (int i = 0; i < decimals; ++i) to += digit(point + i);
    }
};

struct Spec {
    bool left = false, zeros = false, plus = false, blank = false;
    int width = 0;
    // -1 means that none was given, which differs from 0: "%f" writes 6 decimals, "%.0f" none.
    int precision = -1;
    char kind = 0;
};

// Reads what stands behind a "%" and returns the position after it.
size_t read_spec(std::string_view format, size_t at, Spec& spec) {
    // The search gives npos when flags run to the end of the text, hence the limit.
    const size_t end = std::min(format.find_first_not_of("-0+ #", at), format.size());
    const std::string_view flags = format.substr(at, end - at);
    const auto has = [&](char flag) { return flags.find(flag) != std::string_view::npos; };
    // Also resets width, precision and kind. A "#" is skipped without effect.
    spec = {has('-'), has('0'), has('+'), has(' ')};
    at = end;
    const auto number = [&] {
        int value = 0;
        // The cap keeps a long row of digits from overflowing the int and limits how much padding
        // a template can ask for.
        for (; at < format.size() && format[at] >= '0' && format[at] <= '9'; ++at)
            value = std::min(value * 10 + format[at] - '0', 1000);
        return value;
    };
    spec.width = number();
    if (at < format.size() && format[at] == '.') {
        ++at;
        spec.precision = number();
    }
    // Stays 0 when the text ends here, which `format_args` takes for plain text.
    if (at < format.size()) spec.kind = format[at++];
    return at;
}

// The width counts characters, not bytes, so that columns with accented letters line up. Zeros go
// between sign and body, -5 in "%04d" giving "-005"; blanks go outside both. Text, "nan" and "inf"
// are never filled with zeros.
void write_padded(std::string& to, const Spec& spec, std::string_view sign, std::string_view body, bool number) {
    const int written = static_cast<int>(sign.size()) + (spec.width > 0 ? char_count(body) : 0);
    const size_t missing = spec.width > written ? spec.width - written : 0;
    const bool zeros = spec.zeros && !spec.left && number;
    if (!spec.left && !zeros) to.append(missing, ' ');
    to += sign;
    if (zeros) to.append(missing, '0');
    to += body;
    if (spec.left) to.append(missing, ' ');
}

std::string_view sign_of(const Spec& spec, bool negative) {
    return negative ? "-" : spec.plus ? "+" : spec.blank ? " " : "";
}

void write_arg(std::string& to, const Spec& spec, const FormatArg& arg) {
    switch (spec.kind) {
    case 'd': {
        const long long value = arg.whole();
        char digits[24];
        // Negated as unsigned, because the lowest 64-bit number has no positive counterpart.
        const unsigned long long size = value < 0 ? 0ULL - static_cast<unsigned long long>(value) : value;
        const char* end = std::to_chars(digits, digits + sizeof digits, size).ptr;
        return write_padded(to, spec, sign_of(spec, value < 0), {digits, end}, true);
    }
    case 'x': {
        char digits[24];
        // A negative number shows its 64-bit two's complement: -1 gives sixteen times "f".
        const char* end =
            std::to_chars(digits, digits + sizeof digits, static_cast<unsigned long long>(arg.whole()), 16).ptr;
        return write_padded(to, spec, "", {digits, end}, true);
    }
    case 'f': {
        const double value = arg.real();
        if (!std::isfinite(value))
            return write_padded(to, spec, sign_of(spec, value < 0), std::isnan(value) ? "nan" : "inf", false);
        const int decimals = spec.precision < 0 ? 6 : spec.precision;
        Decimal number(value);
        number.round(decimals);
        std::string body;
        number.write(body, decimals);
        // The sign depends on what is left after rounding: -0.04 to 1 decimal gives "0.0", not
        // "-0.0".
        return write_padded(to, spec, sign_of(spec, value < 0 && number.count > 0), body, true);
    }
    case 'c':
        return write_padded(to, spec, "",
                            arg.kind() == FormatArg::TEXT ? first_chars(arg.text(), 1)
                                                          : to_utf8(static_cast<char32_t>(arg.whole())),
                            false);
    // For "s", the precision is the largest number of characters, not of bytes.
    default: {
        const std::string text = arg.text();
        return write_padded(to, spec, "", spec.precision < 0 ? text : first_chars(text, spec.precision), false);
    }
    }
}

} // namespace

// The nudge points away from zero, so negative products are helped as well: -62.9999999 gives -63.
long long FormatArg::whole() const {
    constexpr double HAIR = 1e-6; // products such as 45 x 1.4 fall short of the whole number that they mean
    return _kind == REAL ? to_int64(_real + std::copysign(HAIR, _real)) : _whole;
}
double FormatArg::real() const { return _kind == WHOLE ? static_cast<double>(_whole) : _real; }

std::string FormatArg::text() const {
    if (_kind == TEXT) return std::string(_text);
    if (_kind == WHOLE) return std::to_string(_whole);
    const double size = std::abs(_real);
    // Written out in full only in this range, which keeps the text well within the buffer. Beyond
    // it an exponent is allowed, as in "1e+16".
    const bool plain = size == 0 || (size >= 1e-5 && size < 1e16);
    char text[48];
    const auto form = plain ? std::chars_format::fixed : std::chars_format::general;
    // Replacing any zero by 0 takes the sign off a negative zero.
    return {text, std::to_chars(text, text + sizeof text, _real == 0 ? 0 : _real, form).ptr};
}

// Arguments are used up in order. A specification without an argument left writes nothing, and
// spare arguments are ignored.
std::string format_args(std::string_view format, std::span<const FormatArg> args) {
    std::string result;
    result.reserve(format.size() + 16 * args.size());
    size_t next = 0;
    for (size_t at = 0; at < format.size();) {
        const size_t percent = std::min(format.find('%', at), format.size());
        result += format.substr(at, percent - at);
        if (percent == format.size()) break;
        Spec spec;
        at = read_spec(format, percent + 1, spec);
        // The kind 0 has to be ruled out before `strchr`, which would find it as the terminator of
        // its list.
        if (spec.kind == '%') {
            result += '%';
        } else if (!spec.kind || !std::strchr("dxfsc", spec.kind)) {
            result += format.substr(percent, at - percent); // a lone "%" in a sentence
        } else if (next < args.size()) {
            write_arg(result, spec, args[next++]);
        }
    }
    return result;
}

// 1.005 to 2 decimals gives 1.01, where multiplying by 100 would yield 100.49999999999999 and
// round down. Negative decimals round before the point: 1250 to -2 gives 1300.
double round_half_away(double value, int decimals) {
    if (decimals == 0 || !std::isfinite(value)) return std::round(value);
    Decimal number(value);
    number.round(decimals);
    char text[48] = "0.";
    char* end = std::copy(number.digits, number.digits + number.count, text + 2);
    *end++ = 'e';
    // The text now reads like "0.101e1", and parsing it gives the double nearest to the rounded
    // decimal.
    end = std::to_chars(end, text + sizeof text, number.point).ptr;
    double result = 0;
    std::from_chars(text, end, result);
    return std::copysign(result, value);
}

} // namespace kt
