/*
 * Gives tests a Game together with a known set of mounted files. One fixture mounts the finished
 * pack; the other starts with nothing, writes models into a temporary folder and mounts that. Both
 * first drop the mounts and the loaded resources, which are shared by the whole process, so that
 * nothing from an earlier test is found under the same name.
 */
#pragma once
// A game over the assets that were made for it, or over a few small models of a test's own.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "engine/tree/game.h"
#include "game/content/assets.h"
#include "tests/support/pack_folder.h"

namespace game {

class PackTest : public testing::Test {
protected:
    PackTest() {
        Files::unmount_all();
        forget_resources();
        Files::mount(pack_folder());
    }
    Game game;
};

class OwnModels : public testing::Test {
protected:
    // The process id in the name keeps test programs that run at the same time out of each other's
    // folders.
    OwnModels()
        : folder(std::filesystem::temp_directory_path() /
                 ("models_" + std::to_string(engine::Machine::process_id()))) {
        Files::unmount_all();
        forget_resources();
    }
    ~OwnModels() override {
        // Unmounted before the folder is deleted, so that no mount is left pointing at files that
        // are gone.
        Files::unmount_all();
        std::filesystem::remove_all(folder);
    }
    // Under assets/, without its ending.
    void add(const std::string& name, const Model& model) {
        std::filesystem::path file = folder / "assets" / (name + ".glb");
        std::filesystem::create_directories(file.parent_path());
        std::vector<std::byte> bytes = write_glb(model);
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        // Mounted afresh after each file, so a test can add models one after another and the
        // folder is still mounted once.
        Files::unmount_all();
        Files::mount(folder.string());
    }
    struct Part {
        std::string name;
        Vec3 size, center;
        MaterialPtr material = make_material({0.5f, 0.5f, 0.5f});
    };
    static Model of(std::vector<Part> parts) {
        Model model;
        for (Part& part : parts) {
            Surface box = box_surface(part.size);
            // The centre is worked into the corners and the node itself stays at the origin, so a
            // part's offset shows in its bounds and not in its position.
            for (Vec3& p : box.positions) p += part.center;
            box.material = part.material;
            ModelNode node;
            node.name = part.name;
            node.mesh = make_mesh(std::move(box), part.name);
            model.nodes.push_back(std::move(node));
        }
        return model;
    }

    Game game;
    std::filesystem::path folder;
};

}  // namespace game
