#pragma once

#include "base/Codecs.h"
#include "base/Fields.h"
#include "platform/Transport.h"

// What the stand-in server sends to the practice phone.

// The phone shows the one that the game speaks.
struct Bilingual {
    std::string en{};
    std::string fa{};

    static Bilingual both(const std::string& text) { return {text, text}; }

    void fields(auto& f)
    {
        f("en", en);
        f("fa", fa);
    }
};

// All that a page of the stand-in's hosts can be. It travels as JSON.
struct WebPage {
    struct Link {
        Bilingual label{};
        // Another page, by its address or as "/path". An address that is not of the web leads back into the game.
        std::string url{};

        void fields(auto& f)
        {
            f("label", label);
            f("url", url);
        }
    };

    Bilingual title{};
    Bilingual text{};
    std::vector<Link> links{};

    void fields(auto& f)
    {
        f("title", title);
        f("text", text);
        f("links", links);
    }
};

// It travels as a header of the reply to the request that brought it about, and so reaches that device alone.
struct TextMessage {
    static constexpr char headerName[] = "X-Text-Message";

    Bilingual text{};
    std::string code{};

    HttpHeaders::value_type toHeader() const { return {headerName, base64::encode(Json::from(*this).dump())}; }
    static TextMessage fromHeader(std::string_view value)
    {
        return Json::parse(base64::decode(value).value_or("")).value_or(Json()).as<TextMessage>();
    }

    void fields(auto& f)
    {
        f("text", text);
        f("code", code);
    }
};
