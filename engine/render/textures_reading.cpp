#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/first_job.h"
#include "engine/data/card_only.h"
#include "engine/render/blocks.h"
#include "engine/render/programs.h"
#include "engine/render/textures.h"

// How pictures that wait in their files reach the card.
namespace engine {

namespace {

constexpr size_t kReadAtOnce = 16;  // each takes some megabytes until the card has it
constexpr int64_t kTakeTime = 4000, kMostTakeTime = 100'000;  // [µs] of a frame, for what has been read
constexpr int64_t kTakeShare = 6;                             // the sixth part of long ones

// A thing whose pictures are still being read: dull, and where pictures have holes nothing at all.
Color unread_color(const Texture& texture, std::string_view otherwise) {
    if (otherwise == "flat") return {0.5f, 0.5f, 1, 1};
    return texture.srgb ? Color{0.42f, 0.4f, 0.37f, 0} : Color{1, 0.8f, 0, 0};  // open, rough, no metal
}

// Means of a few pixels each.
Image small_of(const Image& from) {
    constexpr int kSide = 32, kLooks = 4;
    const Image& it = from;
    Image out(std::min(it.width, kSide), std::min(it.height, kSide));
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x) {
            Vec4 sum(0);
            for (int i = 0; i < kLooks * kLooks; ++i)
                sum += it.color((x * kLooks + i % kLooks) * it.width / (out.width * kLooks),
                                (y * kLooks + i / kLooks) * it.height / (out.height * kLooks))
                           .rgba();
            sum /= float(kLooks * kLooks);
            out.set(x, y, {sum.r, sum.g, sum.b, sum.a});
        }
    return out;
}

// As the card would make its next levels, so that nobody sees it grow.
Image smaller(Image image, int side, bool colors) {
    while (std::max(image.width, image.height) > side)
        image = colors && image.format == PixelFormat::rgba8 ? halved_as_light(image) : image.halved();
    return image;
}

constexpr int kSides[] = {128, 512};
constexpr float kAhead = 2;  // asked for while it still covers half as many pixels: one may drive

}  // namespace

GLuint Textures::get_as_seen(const TexturePtr& texture, std::string_view otherwise, bool& whole) {
    if (!texture) return get(nullptr, otherwise);
    Held& held = held_[texture.get()];
    if (!holds(texture, held)) {
        if (unread_pixels(texture))
            show_plain(*texture, held, otherwise);
        else
            ask(texture, held, otherwise, true, kWhole);
    }
    whole = held.asked == kWhole;
    return held.name ? held.name : get(nullptr, otherwise);
}

void Textures::want(const TexturePtr& texture, std::string_view otherwise, float pixels) {
    Held& held = held_[texture.get()];
    int side = kWhole;
    for (int it : kSides)
        if (pixels * kAhead <= float(it) && it < std::max(texture->image.width, texture->image.height))
            side = std::min(side, it);
    if (side > held.asked) ask(texture, held, otherwise, true, side);
}

GLuint Textures::get_small(const TexturePtr& texture, std::string_view otherwise) {
    if (!texture || texture->image.width == 0) return get(nullptr, otherwise);
    Held& held = small_[texture.get()];
    if (held.is(texture) && held.name && held.revision == texture->revision) return held.name;
    held = {};
    held.owner = texture;
    held.revision = texture->revision;
    held.name = held.own.get();
    if (auto read = unread_pixels(texture))
        asked_.push_back({texture, std::move(read), std::string(otherwise), false, true});
    else
        fill_small(held, small_of(texture->image), texture->srgb);
    return held.name;
}

void Textures::fill_small(Held& held, const Image& image, bool srgb) {
    Texture small;
    small.image.width = image.width, small.image.height = image.height;
    leave_units();
    glBindTexture(GL_TEXTURE_2D, held.name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, srgb ? GL_SRGB8_ALPHA8 : GL_RGBA8, image.width, image.height, 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, image.pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    set_sampling(GL_TEXTURE_2D, small, true);
}

void Textures::show_plain(const Texture& texture, Held& held, std::string_view otherwise) {
    Image one(1, 1);
    one.set(0, 0, unread_color(texture, otherwise));
    held.name = held.own.get();
    held.revision = texture.revision;
    leave_units();
    glBindTexture(GL_TEXTURE_2D, held.name);
    glTexImage2D(GL_TEXTURE_2D, 0, texture.srgb ? GL_SRGB8_ALPHA8 : GL_RGBA8, 1, 1, 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, one.pixels.data());
    set_sampling(GL_TEXTURE_2D, texture, false);
}

void Textures::take(const Asked& asked, Image image) {
    const TexturePtr& texture = asked.texture;
    Held& held = (asked.small ? small_ : held_)[texture.get()];
    if (!held.is(texture) || held.revision != texture->revision) return;  // changed or asked for anew
    if (asked.small) return fill_small(held, image, texture->srgb);
    if (asked.side < held.shown) return;  // it has grown meanwhile
    held.shown = asked.side;
    const TexturePtr from = asked.side == kWhole ? texture : std::make_shared<Texture>(*texture);
    from->image = std::move(image);
    fill(texture, from, held, asked.otherwise, asked.may_pack);
}

void Textures::read_asked(bool wait) {
    auto read = [](const Asked& it) {
        return it.small ? small_of(it.read()) : smaller(it.read(), it.side, it.texture->srgb);
    };
    if (wait || patient) {
        while (reading_ > 0) take_one();
        while (!asked_.empty()) {
            std::vector<Asked> some;
            while (!asked_.empty() && some.size() < kReadAtOnce)
                some.push_back(std::move(asked_.front())), asked_.pop_front();
            std::vector<Image> images(some.size());
            Jobs::each(some.size(), [&](size_t i) { images[i] = read(some[i]); });
            for (size_t i = 0; i < some.size(); ++i) take(some[i], std::move(images[i]));
            if (packers_.running() > 4 * kReadAtOnce) packers_.finish();
            exchange_packed(0);
        }
        return;
    }
    for (; !asked_.empty() && reading_ < kReadAtOnce; ++reading_, asked_.pop_front())
        run_first([it = std::move(asked_.front()), to = read_, read] {
            Image image = read(it);
            std::lock_guard lock(to->mutex);
            to->done.emplace_back(it, std::move(image));
            to->more.notify_one();
        });
}

void Textures::take_one() {
    std::unique_lock lock(read_->mutex);
    read_->more.wait(lock, [&] { return !read_->done.empty(); });
    auto [asked, image] = std::move(read_->done.back());
    read_->done.pop_back();
    lock.unlock();
    --reading_;
    take(asked, std::move(image));
}

void Textures::read_now(std::span<const TexturePtr> textures) {
    std::map<TexturePtr, std::function<Image()>> unread;
    for (const TexturePtr& it : textures) {
        const auto held = held_.find(it.get());
        if (!it || (held != held_.end() && held->second.is(it) && held->second.name)) continue;
        if (auto read = unread_pixels(it)) unread.emplace(it, std::move(read));
    }
    Jobs::each(unread.size(), [&](size_t i) {
        const auto& [texture, read] = *std::next(unread.begin(), std::ptrdiff_t(i));
        texture->image = read();
    });
}

void Textures::take_read() {
    auto some = [&] {
        std::lock_guard lock(read_->mutex);
        return !read_->done.empty();
    };
    const int64_t began = Clock::microseconds(), frame = began - std::exchange(taken_, began);
    const int64_t time = std::clamp(frame / kTakeShare, kTakeTime, kMostTakeTime);
    while (some() && Clock::microseconds() - began < time) take_one();
    read_asked(false);
}

}  // namespace engine
