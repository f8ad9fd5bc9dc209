#pragma once

#include "engine/canvas/text.h"

/// Shows the parts of the theme, page by page and in three languages.
class Gallery : public Component {
public:
    struct Translation {
        std::string english, vietnamese, thai;
    };

    void SetLanguage(int language);  // 0 English, 1 Vietnamese, 2 Thai
    void SetPage(int page);
    int PageCount() const { return static_cast<int>(pages.size()); }

private:
    void OnCreated() override;
    void Click_NextLanguage() { SetLanguage((language + 1) % 3); }
    void Click_Again();  // shows the page anew, with all that moves
    void Click_NextPage() { SetPage((page + 1) % static_cast<int>(pages.size())); }

    std::vector<Translation> translations;
    std::vector<Ref<Object>> pages;
    int language = 0;
    int page = 0;

    struct Shown {
        Ref<Text> text;
        const Translation* translation;
    };
    std::vector<Shown> shown;
};
