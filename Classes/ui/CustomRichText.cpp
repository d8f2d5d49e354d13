/*
 * Lays out runs of text as labels and starts new lines itself once the custom way is on; otherwise
 * the engine's own layout does the work. A run is first split at its line ends, then each piece is
 * measured against the room left and cut until the rest fits. Each label passes through
 * appendLabel, which keeps roomLeft_ in step with what stands in the line.
 */
#include "ui/CustomRichText.h"

#include "engine/base/Utf8.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr std::string_view kLineEnd = "\r\n";

RefPtr<Label> makeLabel(const RichTextElement& run, std::string_view text)
{
    return Label::create(std::string(text), run.font(), run.fontSize());
}

} // namespace

RefPtr<CustomRichElementText> CustomRichElementText::create(
    int tag, Color3 color, std::uint8_t opacity, const std::string& text, const std::string& fontFile, float fontSize)
{
    return make<CustomRichElementText>(tag, color, opacity, text, fontFile, fontSize);
}

void CustomRichText::SetCustom(bool custom)
{
    isCustom_ = custom;
    dirty_ = true;
}

void CustomRichText::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    if (isEnabled_)
        RichText::drawTree(renderer, parentTransform, flags);
}

void CustomRichText::layoutLines()
{
    if (!isCustom_)
        return RichText::layoutLines();
    for (const auto& element : elements_) {
        const auto* run = dynamic_cast<const RichTextElement*>(element.get());
        if (!run)
            continue;
        // Without a fixed width there is nothing to cut against, so the run goes in whole, line
        // ends included.
        if (adaptSize_)
            appendLabel(makeLabel(*run, run->text()), *run);
        else
            handleTextRenderer(*run);
    }
}

void CustomRichText::handleTextRenderer(const RichTextElement& run)
{
    std::string_view rest = run.text();
    while (!rest.empty()) {
        const std::size_t end = rest.find(kLineEnd);
        placeLine(run, rest.substr(0, end));
        if (end == std::string_view::npos)
            return;
        // A run that ends in "\r\n" thus leaves an empty line open for the next run.
        newLine();
        rest.remove_prefix(end + kLineEnd.size());
    }
}

void CustomRichText::placeLine(const RichTextElement& run, std::string_view text)
{
    for (;;) {
        const auto label = makeLabel(run, text);
        const float overflow = label->width() - roomLeft_;
        const std::size_t length = utf8::length(text);
        // A single character alone on its line is placed even if it is too wide; otherwise the
        // loop would never end.
        if (overflow <= 0 || (length <= 1 && lines_.back().empty()))
            return appendLabel(label, run);

        // An estimate that takes all characters as equally wide: 10 of them, 200 wide with 150
        // left, give a share of 0.75, so 7 go in.
        const float share = std::max(1 - overflow / label->width(), 0.f);
        auto fitting = static_cast<std::size_t>(static_cast<float>(length) * share);
        if (fitting == 0 && lines_.back().empty())
            fitting = 1; // wider than any line: no further one would help
        if (fitting > 0) {
            const std::string beginning = utf8::substring(text, 0, fitting);
            appendLabel(makeLabel(run, beginning), run);
            // The count was in characters, but the view moves on in bytes.
            text.remove_prefix(beginning.size());
        }
        newLine();
    }
}

void CustomRichText::appendLabel(Label* label, const RichElement& look)
{
    label->setColor(look.color());
    label->setOpacity(look.opacity());
    roomLeft_ -= label->width();
    appendToLine(label);
}
