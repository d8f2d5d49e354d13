/*
 * Turns the server's own English texts into Korean by looking them up whole in a fixed table, and
 * hands back any other text, or any text for another language, as it came.
 */
#include "Words.h"

namespace server {
namespace {

constexpr struct {
    std::string_view english;
    const char* korean;
} kWords[] = {
    {"A small start. Spend it well!", "작은 시작 선물이에요. 알뜰하게 쓰세요!"},
    {"The gates are open", "문이 열렸습니다"},
    {"Welcome to Kelda. The harvest fair has begun: look around in the town.",
        "켈다에 오신 것을 환영합니다. 수확제가 시작되었으니 마을을 둘러보세요."},
    {"Thank you for your review!", "평가를 남겨 주셔서 감사합니다!"},
    {"Thank you for your purchase!", "구매해 주셔서 감사합니다!"},
    {"The top of the Trials Tower", "시련의 탑 정상 보상"},
    {"Thank you for writing! See you in the arena.", "편지 고마워요! 투기장에서 만나요."},
    {"Thank you. We are looking into it.", "감사합니다. 확인하고 있습니다."},
    {"Hello there!", "안녕하세요!"},
    {"Everybody who brings cake is welcome.", "케이크를 가져오면 누구나 환영합니다."},
    {"Star Resin", "별의 수지"},
    {"Wild Soul Stones", "만능 영혼석"},
    {"Fair Exchange", "공정한 교환"},
};

}

// Texts are compared by content and must match exactly, so whoever rewords an English one must
// change its row too. The result is either a literal of the table or the caller's own pointer.
const char* inLanguage(std::uint8_t language, const char* english)
{
    for (const auto& row : kWords)
        if (language == kKorean && row.english == english)
            return row.korean;
    return english;
}

}
