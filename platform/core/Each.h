#pragma once

// EACH(M, a, b, c) writes M(a) M(b) M(c), for up to 170 arguments.
#define EACH(M, ...) __VA_OPT__(EACH_SCAN(EACH_1(M, __VA_ARGS__)))

// Eight at a time; a macro can't name itself, so the next eight start in a further scan.
#define EACH_1(M, item, ...) M(item) __VA_OPT__(EACH_2(M, __VA_ARGS__))
#define EACH_2(M, item, ...) M(item) __VA_OPT__(EACH_3(M, __VA_ARGS__))
#define EACH_3(M, item, ...) M(item) __VA_OPT__(EACH_4(M, __VA_ARGS__))
#define EACH_4(M, item, ...) M(item) __VA_OPT__(EACH_5(M, __VA_ARGS__))
#define EACH_5(M, item, ...) M(item) __VA_OPT__(EACH_6(M, __VA_ARGS__))
#define EACH_6(M, item, ...) M(item) __VA_OPT__(EACH_7(M, __VA_ARGS__))
#define EACH_7(M, item, ...) M(item) __VA_OPT__(EACH_8(M, __VA_ARGS__))
#define EACH_8(M, item, ...) M(item) __VA_OPT__(EACH_MORE EACH_PARENTHESES(M, __VA_ARGS__))
#define EACH_MORE() EACH_1
#define EACH_PARENTHESES ()

#define EACH_SCAN(...) EACH_SCAN_4(EACH_SCAN_4(EACH_SCAN_4(EACH_SCAN_4(__VA_ARGS__))))
#define EACH_SCAN_4(...) EACH_SCAN_1(EACH_SCAN_1(EACH_SCAN_1(EACH_SCAN_1(__VA_ARGS__))))
#define EACH_SCAN_1(...) __VA_ARGS__
