
#pragma once
static void upto(std::vector<std::vector<stage>> parts) {
    fresh_machine_with_game();
    main_loop_active = skip_render = true;
    for (const stage &stage : joined(parts)) {
        play_until(stage.what, stage.hand, stage.is_over, 5000);
        if (testing::Test::HasFatalFailure()) return;
    }
}
static bool on_foot() { return os9_child_data_ptr(tribes) != 0 && shared; }
static void film(int count, int every, pointer_input hand = nothing, int first = 400) {
    for (int i = 0; i < count; i++) { if (i % every == 0) look(first + i / every); else run_field(hand); }
}


template <int n> static void pick(int at) {
    go("menu", button, [] { return panel == captions; }, at);
    go("pick", to_right, [] { return caption == 3; }, at + 1);
    go("take", button, [] { return object_at(n).state == carried; }, at + 2);
    go("on", button, [] { return screen == play_field && panel == nothing_yet; }, at + 3);
}
template <int line> static void use_line(int at) {
    go("menu", button, [] { return panel == captions; }, at);
    go("things", to_right, [] { return caption == 2; }, at + 1);
    go("list", button, [] { return screen == inventory; }, at + 2);
    go("use", button, [] { return record<u8>(cpu.a[6] - 0x8000 + 0x46A) != 0; }, at + 3);
    go("line", downwards, [] { return record<i32>(cpu.a[6] - 0x8000 + 0x66) == line; }, at + 4);
}
TEST(Look, Loft) {
    upto({open_the_game()});
    go("village", to_right, [] { return on_foot() && place->location == 1; }, 0);
    object_at(8).state = carried;
    go("door", to_right, [] { return place->x == 18; }, 1);
    go("house", button, [] { return place->location == 2; }, 2);
    go("stairs", to_right, [] { return place->x == 26; }, 3);
    go("up", upwards, [] { return place->y == 7; }, 4);
    go("door", to_right, [] { return place->x == 31; }, 5);
    go("loft", button, [] { return place->location == 11; }, 6);
    go("wall", to_right, [] { return place->x == 30; }, 7);
    use_line<0>(10);
    film(60, 30, button, 20);
    film(600, 60, nothing, 22);
    go("coin", to_right, [] { return place->x == 36; }, 50);
    pick<21>(60);
}
TEST(Look, Sold) {
    auto dive = dive_for_the_ball();
    dive.resize(20);
    upto({open_the_game(), cross_the_valley(), save_and_load(), fly_to_the_lake(), dive});
    go("door", to_left, [] { return place->x == 27; }, 0);
    go("shop", button, [] { return place->location == 61; }, 1);
    go("near", to_right, [] { return place->x == 20; }, 2);
    go("menu", button, [] { return panel == captions; }, 3);
    go("things", to_right, [] { return caption == 2; }, 4);
    go("list", button, [] { return screen == inventory; }, 5);
    go("offer", to_right, [] { return record<i32>(cpu.a[6] - 0x8000 + 0x470) == 1; }, 6);
    go("offer", downwards, [] { return record<i32>(cpu.a[6] - 0x8000 + 0x470) == 3; }, 7);
    go("offer", button, [] { return record<u8>(cpu.a[6] - 0x8000 + 0x46A) != 0; }, 8);
    go("line", downwards, [] { return record<i32>(cpu.a[6] - 0x8000 + 0x66) == 1; }, 9);
    film(16, 8, button, 10);
    film(900, 90, nothing, 20);
    film(100, 50, button, 40);
    film(2000, 100, nothing, 50);
}
