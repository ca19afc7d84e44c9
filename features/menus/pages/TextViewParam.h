#pragma once

#include <string>
#include <vector>

namespace Tovanel::UI {

// What the window "TextViewPopupUI" is to show, one text after the other.
struct TextViewParam {
    std::string Url;
    std::vector<std::string> Strings;
    std::string Caption;
    float WindowHeight = 0;
};

struct ITextViewParamGet {
    virtual TextViewParam GetTextViewParam() = 0;
};
struct ITextViewParamSet {
    virtual void SetTextViewParam(const TextViewParam& param) = 0;
};

}
