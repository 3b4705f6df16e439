// The start-up animation, run by the launcher from a disc with a stream of our own.
#include <gtest/gtest.h>

#include "frontend/main_loop.h"
#include "frontend/save_state.h"
#include "guest/bumper/bumper.h"
#include "guest/launcher/launcher.h"
#include "guest/library/devices.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9.h"
#include "tests/disc/bumper/start_animation.h"
#include "tests/disc/game.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"
#include "tests/support/seen_picture.h"

static test_disc disc_with(std::vector<disc_sector> stream) {
    test_disc disc = game_programs();
    // An empty stream leaves the file out altogether, which is how the tests get a disc without
    // it.
    if (!stream.empty()) disc.add_realtime_file("start_ntsc.rtf", 1, std::move(stream));
    return disc;
}

// ---- as the player sees it

static int field;

static void start(const test_disc &disc) {
    fresh_machine_with(disc);
    main_loop_active = true;
    field = 0;
}
// Drawing is left out for all fields but the last, so afterwards frame_buffer holds that one.
// Fields only count upwards: with last at or below field nothing runs.
static void run_to(int last) {
    for (; field < last; field++) {
        skip_render = field + 1 < last;
        host_run_field();
    }
}
static bool launcher_goes_on() { return os9_module_end(space); }

TEST(StartAnimation, ShowsAFilmAndAStillPicture) {
    start(disc_with(start_animation()));
    const picture dark(frame_width * frame_height), photo = photograph();
    run_to(10);
    EXPECT_EQ(difference(dark, 0, 240), 0) << "nothing has come from the disc";
    run_to(100);
    const picture film(std::begin(frame_buffer), std::end(frame_buffer));
    EXPECT_GT(difference(dark, 0, 240), 30);
    // Two fields are the time of one picture of the film.
    run_to(102);
    EXPECT_GT(difference(film, 0, 240), 1) << "thirty pictures a second";

    ASSERT_EQ(save_write_slot(1), 0); // in the middle of the stream
    run_to(300);
    ASSERT_EQ(save_load_slot(1), 0);
    // The counter belongs to the test and not to the saved state, so it must be set back by hand
    // to where the slot was written; otherwise run_to(375) would run only 75 fields instead of
    // 273.
    field = 102;

    run_to(375);
    EXPECT_LT(difference(photo, 95, 190), 10);
    EXPECT_LT(difference(dark, 190, 240), 5) << "the lower part comes later";
    run_to(510);
    EXPECT_LT(difference(photo, 95, 190), 10);
    EXPECT_GT(difference(dark, 190, 240), 50);
    // Four fields later the rows from 25 to 92 differ, while those below are the same to the last
    // pixel.
    const picture still(std::begin(frame_buffer), std::end(frame_buffer));
    run_to(514);
    EXPECT_GT(difference(still, 25, 92), 0.1) << "the figure moves";
    EXPECT_EQ(difference(still, 92, 240), 0);
    run_to(624);
    EXPECT_LT(difference(dark, 0, 240), 15);
    EXPECT_FALSE(launcher_goes_on());
    run_to(660);
    EXPECT_TRUE(launcher_goes_on());
}

TEST(StartAnimation, EndsWhenAButtonIsPressed) {
    const test_disc disc = disc_with(start_animation());
    for (const int moment : {5, 100, 300, 400, 520, 600}) { // before the film, and in every act
        // Each moment needs a new machine, as the one before has already gone back to the
        // launcher.
        start(disc);
        run_to(moment);
        EXPECT_FALSE(launcher_goes_on());
        host_pointer_input.button1 = 1;
        run_to(moment + 30);
        EXPECT_TRUE(launcher_goes_on()) << "pressed in field " << moment;
    }
}

// ---- as the launcher's call

static guest_run run_animation_on(const test_disc &disc, i32 &result) {
    // Known only once the setup below has loaded the module, and then used to find the result in
    // the run's memory.
    u32 params = 0;
    const guest_run run = run_guest(show_displays.address, [&] {
        fresh_machine_with(disc);
        skip_render = true;
        open_video(&launcher_video_name);
        create_displays();
        const i32 module = load_module(put_text(scratch, "program_c_params"), 0, any_memory);
        params = module_data<program_c_params>(module).address;
    });
    result = run.at<i32>(params + offsetof(program_c_params, result));
    return run;
}

TEST(StartAnimation, GoesOnWhereverItIsInterrupted) {
    i32 result;
    const guest_run run = run_animation_on(disc_with(start_animation()), result);
    EXPECT_EQ(result, 0);
    // Makes sure that interruptions did take place; a result of 0 alone would not show it.
    EXPECT_GT(run.interruptions, 10000);
}

TEST(StartAnimation, EndsOnADamagedDisc) {
    constexpr double clock_rate = guest_clock_rate, sector_rate = 75;
    constexpr i32 no_stream = 2453;
    const std::vector<disc_sector> whole = start_animation();
    for (const int sectors : {0, 5, 100, 400}) { // no file; no picture; in the film; with the still picture
        i32 result;
        const guest_run run = run_animation_on(disc_with({whole.begin(), whole.begin() + sectors}), result);
        // The time beyond what the disc needs to deliver the sectors: 400 of them take 400 / 75 =
        // 5.33 seconds, so that run must end between 5.33 and 5.83. It may neither end before its
        // stream does nor wait long after it.
        const double seconds = run.cpu.guest_clock / clock_rate - sectors / sector_rate;
        SCOPED_TRACE(testing::Message() << sectors << " sectors");
        // A stream that breaks off is not reported as a failure; a missing file is.
        EXPECT_EQ(result, sectors ? 0 : no_stream);
        EXPECT_GT(seconds, 0);
        EXPECT_LT(seconds, 0.5);
    }
}

TEST(StartAnimation, EndsThoughNothingTellsItToBegin) {
    std::vector<disc_sector> stream = start_animation();
    // Only the trigger bit is cleared; the rest of each sector stays as it was.
    for (disc_sector &sector : stream) sector.submode &= ~trigger_sector;
    i32 result;
    const guest_run run = run_animation_on(disc_with(stream), result);
    EXPECT_EQ(result, 0);
    EXPECT_LT(run.cpu.guest_clock / guest_clock_rate, 10);
}

// The module's tables say which code belongs to an act.
TEST(StartAnimation, ActsAsTheModuleSays) {
    fresh_machine();
    cpu.a[6] = data_area + 0x8000;
    // The entry holds the distance from itself to the code, here 0x890 - 0x90C = -0x7C, kept as
    // 0xFF84 in 16 bits.
    store<u16>(bumper + 0x90C, 0x890 - 0x90C);
    bumper_progress now{};
    bumper_state = film_act;
    bumper_params = pointer<program_c_params>(scratch);
    show_next(now);
    EXPECT_TRUE(bumper_done) << "the film is left out, and all has faded";
}

TEST(StartAnimation, TellsTheLauncherWhatFailed) {
    const struct {
        const char *device;
        i32 result;
    } cases[] = {
        {"/none", 2450}, // no such device
        {"",      2457}, // the first one of the configuration; but there are no display tables
    };
    for (const auto &c : cases) {
        pointer<program_c_params> params;
        const guest_run run = run_guest(run_program.address, [&] {
            fresh_machine_with(game_programs());
            const text name = put_text(scratch, "program_c_params");
            params = module_data<program_c_params>(load_module(name, 0, any_memory));
            // The device's name goes over the one in the loaded parameters, so the module must be
            // loaded first.
            put_text(address_of(&params->video_name), c.device);
            cpu.d[0] = pointer<text>(launcher_animation).address;
        });
        EXPECT_EQ(run.at<i32>(params.address + offsetof(program_c_params, result)), c.result) << c.device;
    }
}

// ---- with parameters that the launcher does not give

static guest_run run_player(const test_disc &disc, const std::function<void(program_c_params &)> &change) {
    // Starts in the player itself and so has to set up by hand what it works with: its state, the
    // open video path and the tables made for that path.
    return run_guest(play_animation.address, [&] {
        fresh_machine_with(disc);
        skip_render = true;
        load_module(put_text(scratch, "cdi_bumperanim"), 0, any_memory);
        cpu.a[6] = data_area + 0x8000;
        cpu.a[7] = stack_top;
        bumper_state = film_act;
        bumper_skip_pending = bumper_fade_a_done = bumper_fade_b_done = 1;

        const i32 video = open_path(put_text(scratch, "/vid"), read_and_write);
        auto &params = record<program_c_params>(scratch);
        // Members not set below must be zero rather than what lay in scratch.
        params = {};
        params.field_table_a = create_field_table(video, 0, 350, 0);
        params.field_table_b = create_field_table(video, 1, 32, 0);
        params.line_table_a = create_line_table(video, 0, 480, 0);
        params.line_table_b = create_line_table(video, 1, 480, 0);
        params.lines = 480;
        // Comes after the defaults, so that a test can replace them.
        change(params);
        cpu.d[0] = video;
        cpu.d[1] = scratch;
    });
}

TEST(StartAnimation, PlaysWhatTheLauncherWants) {
    test_disc disc = game_programs();
    add_start_animation(disc);
    // Whole seconds, with the fraction cut off: 10 stands for a time from 10 up to 11.
    const auto seconds = [](const guest_run &run) { return run.cpu.guest_clock / guest_clock_rate; };

    const guest_run pal = run_player(disc, [](program_c_params &params) { params.pal = 1; });
    EXPECT_EQ(pal.cpu.d[0], 0u);
    EXPECT_EQ(seconds(pal), 10);

    const guest_run early = run_player(disc, [](program_c_params &params) {
        params.ntsc_rest = 630; // 75 sectors before the end
        // Pressed before the player starts, yet it goes on for the 75 sectors that are left, which
        // take one second at 75 a second.
        host_pointer_input.button1 = 1;
    });
    EXPECT_EQ(early.cpu.d[0], 0u);
    EXPECT_EQ(seconds(early), 1) << "the rest has been played";

    // It joins a play that wants the data of channel 0.
    constexpr u32 play = scratch + 0x100, lists = scratch + 0x200, own_list = scratch + 0x400,
                  buffer = scratch + 0x1000;
    const guest_run joined = run_player(disc, [](program_c_params &params) {
        // The play's blocks are built in scratch, above the parameters. Its data list has one
        // entry, for channel 0, with room for 2 sectors, and both must have arrived at the end:
        // 4096 bytes.
        params.play = pointer<pcb>(play);
        params.play->video = cil(lists);
        params.play->data = cil(lists + 0x80);
        params.play->data[0] = pointer<pcl>(own_list);
        params.play->data[0]->buffer = buffer;
        params.play->data[0]->size = 2;
    });
    EXPECT_EQ(joined.cpu.d[0], 0u);
    EXPECT_EQ(joined.at<u32>(own_list + offsetof(pcl, byte_count)), 2 * 2048u);

    // One line fewer than the tables were created with ends in an error instead of a film.
    const guest_run short_table = run_player(disc, [](program_c_params &params) { params.lines = 479; });
    EXPECT_EQ(short_table.cpu.d[0], 2456u);
}
