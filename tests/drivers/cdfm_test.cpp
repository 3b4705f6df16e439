/*
 * Checks file reading and real-time play as a guest program would see them. Each play test builds
 * a disc, starts a fresh machine with it and works on records in guest memory: a control block,
 * three channel lists and the buffers these link to. The driver advances one sector with each
 * cdfm_play_sector call, so a test can stop play anywhere. Results are read back from the same
 * records, from the buffers and from sent_signals, which is expected to give only what came since
 * it was last asked.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <numeric>

#include "runtime/drivers/cdfm.h"
#include "runtime/drivers/codes.h"
#include "runtime/drivers/records.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/save_stream.h"
#include "tests/disc/test_sounds.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/system_call.h"

using std::vector;

// ---- disc files

TEST(DiscFiles, AreReadFromAnyPosition) {
    vector<u8> content(5000);
    std::iota(content.begin(), content.end(), 0);
    // The term i / 256 keeps the pattern from repeating every 256 bytes, as i * 7 alone would:
    // byte 0 is 0, but byte 256 is 1. A read that starts 256 bytes off is therefore noticed.
    for (std::size_t i = 0; i < content.size(); i++) content[i] = static_cast<u8>(i * 7 + i / 256);
    test_disc disc;
    disc.add_file("numbers", content);
    fresh_machine_with(disc);
    const int file = cdfm_open("numbers");
    ASSERT_EQ(file, 0);
    EXPECT_EQ(cdfm_file_size(file), 5000u);

    // A read across the end is shortened without an error: from 4950, 50 of 100 bytes come. One
    // that starts at the end or behind it fails. The last row puts 256 bytes below the top of
    // memory and the other 4744 from address 0 on.
    const struct {
        u32 position, address, count;
        int error;
        u32 read;
    } cases[] = {
        {1000, 0x4000,   3000,       0,               3000},
        {4950, 0x4000,   100,        0,               50  },
        {5000, 0x4000,   1,          os9_end_of_file, 0   },
        {6000, 0x4000,   1,          os9_end_of_file, 0   },
        {0,    0xFFFF00, 0xFFFFFFFF, 0,               5000}, // and on at the start of memory
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.position);
        u32 read = 0;
        cdfm_set_pos(file, c.position);
        EXPECT_EQ(cdfm_read(file, c.address, c.count, read), c.error);
        EXPECT_EQ(read, c.read);
        EXPECT_EQ(cdfm_get_pos(file), c.position + read);
        vector<u8> found(read);
        load_bytes(found.data(), c.address, read);
        EXPECT_TRUE(std::equal(found.begin(), found.end(), content.begin() + c.position));
    }

    EXPECT_EQ(cdfm_open("nothing"), -1);
    // Slot 0 is still held by the first open and the failed one has taken none, so the next number
    // is 1. With all slots in use opening fails, until closing 5 frees just that number.
    for (int i = 1; i < cdfm_slot_count; i++) EXPECT_EQ(cdfm_open("numbers"), i);
    EXPECT_EQ(cdfm_open("numbers"), -1);
    cdfm_close(5);
    EXPECT_EQ(cdfm_open("numbers"), 5);
}

// ---- real-time play

constexpr u32 control_block = 0x2000, lists = 0x2100, buffers = 0x200000;
enum channel_kind { pictures, sound, data };

// The channel lists lie 0x80 bytes apart, room for 32 links of four bytes each; the buffer records
// begin well behind them, at 0x3100.
static pcl &buffer_of(int number) { return record<pcl>(lists + 0x1000 + number * sizeof(pcl)); }

// A program that plays a file of its own: it has made its lists, and wants all channels.
struct player {
    // Must stay declared above file: members are initialised in this order, and cdfm_open needs
    // the disc that insert_disc puts in.
    pcb &block;
    int file = cdfm_open("film"), buffer_count = 0;

    explicit player(const vector<disc_sector> &sectors) : block(insert_disc(sectors)) {
        block.signal = 100;
        // More records than the film has, so that play runs to the end of the file unless a test
        // sets fewer.
        block.records = 1000;
        block.channels = 0xFFFFFFFF;
        block.video = cil(lists);
        block.audio = cil(lists + 0x80);
        block.data = cil(lists + 0x100);
    }
    static pcb &insert_disc(const vector<disc_sector> &sectors) {
        test_disc disc;
        disc.add_realtime_file("film", test_film_file_number, sectors);
        fresh_machine_with(disc);
        return record<pcb>(control_block);
    }
    // Buffers for a channel, each filled in its turn; their signals are 1, 2, ...
    void add_buffers(cil &channels, int channel, int count, u32 sectors) {
        // Points at the link to set next: first the channel's entry, then the next field of the
        // buffer just made. A second call for the same channel would begin at its entry again and
        // drop the earlier chain. Buffers are 0x20000 bytes apart, which 64 sectors of 2048 bytes
        // fill exactly.
        auto *next = &channels[channel];
        for (; count > 0; count--) {
            pcl &list = buffer_of(buffer_count++);
            *next = &list;
            list.signal = static_cast<u16>(buffer_count);
            list.buffer = buffers + buffer_count * 0x20000;
            list.size = sectors;
            next = &list.next;
        }
    }
    void start() {
        cpu.a[0] = control_block;
        EXPECT_EQ(cdfm_setstat(file, SS_Play), 0);
    }
    // The sectors until the end, one more at most than there are.
    int play() {
        start();
        int sectors = 0;
        // The limit keeps a play that does not stop from hanging the test. A call that finds no
        // further sector counts too.
        for (; cdfm_play.playing && sectors < 1000; sectors++) cdfm_play_sector();
        return sectors;
    }
};

TEST(RealTimePlay, FillsTheBuffersOfEachChannel) {
    player film(test_film());
    film.add_buffers(film.block.video, 1, 2, 32);
    film.add_buffers(film.block.data, 2, 1, 100);
    EXPECT_EQ(film.play(), 255);

    const pcl &first = buffer_of(0), &second = buffer_of(1), &data = buffer_of(2);
    // The two picture buffers take 32 sectors each. The data buffer has room for 100 but gets 64,
    // so it is not marked full and its signal 3 is not sent.
    EXPECT_EQ(first.byte_count, 32u * 2324);
    EXPECT_EQ(second.byte_count, 32u * 2324);
    EXPECT_EQ(data.byte_count, 64u * 2048);
    EXPECT_EQ(first.control & second.control & pcl_full, pcl_full);
    EXPECT_EQ(data.control, 0);
    // The sectors carry numbers from 1, so the 32nd is the last in the first buffer and the 33rd
    // opens the second.
    EXPECT_EQ(load<u8>(first.buffer + 31 * 2324), 32);
    EXPECT_EQ(load<u8>(second.buffer), 33);
    EXPECT_EQ(load<u8>(data.buffer + 64 * 2048 - 1), 64);
    EXPECT_EQ(load<u8>(data.buffer + 64 * 2048), 0);
    EXPECT_EQ(data.submode, data_sector | realtime_sector | end_of_record | end_of_file_sector);

    EXPECT_EQ(film.block.status, play_ended);
    EXPECT_EQ(film.block.records, 1000u - 4);
    EXPECT_EQ(sent_signals(), (vector<u32>{100, 1, 100, 100, 2, 100, 100})) << "the last record, and the end";
}

TEST(RealTimePlay, SoundIsHeardOrStored) {
    const auto sound_on = [](u8 channel, u8 byte) {
        return disc_sector{1, channel, audio_sector | form_2, 0, vector<u8>(2304, byte)};
    };
    player film({
        sound_on(3, 1), sound_on(4, 2), sound_on(20, 3), {1, 4, end_of_file_sector, 0, {}}
    });
    film.block.heard_channels = 1 << 3;
    film.add_buffers(film.block.audio, 3, 1, 10);
    film.add_buffers(film.block.audio, 4, 1, 10);
    // Entry 20 of the moved lists lies 20 * 4 - 64 = 16 bytes into the audio list, which is the
    // entry of channel 4. If sound of channel 20 were looked up there, buffer 1 would receive a
    // second sector.
    film.block.data = film.block.video = cil(film.block.audio.address - 4 * 16); // where channel 20 would be found
    EXPECT_EQ(film.play(), 4);
    EXPECT_EQ(buffer_of(0).byte_count, 0u);
    EXPECT_EQ(buffer_of(1).byte_count, 2304u);
    EXPECT_EQ(load<u8>(buffer_of(1).buffer), 2);
}

TEST(RealTimePlay, Ends) {
    constexpr u8 record_end = data_sector | end_of_record, trigger = data_sector | trigger_sector;
    // A sector that completes the last wanted record sends one signal, not one for the record and
    // another for the end. A trigger sends its own, and the third call then finds the file used
    // up. An end mark counts even on channel 9, which the mask 1 leaves out, but not in a sector
    // of another file.
    const struct {
        const char *when;
        vector<disc_sector> sectors;
        u32 records;
        int played;
        vector<u32> signals;
    } cases[] = {
        {"no records are wanted",         {{1, 0, data_sector, 0, {}}, {1, 0, data_sector, 0, {}}},        0, 1, {100}     },
        {"the last record is complete",   {{1, 0, record_end, 0, {}}, {1, 0, record_end, 0, {}}},          1, 1, {100}     },
        {"the file is over",              {{1, 0, trigger, 0, {}}, {1, 0, data_sector, 0, {}}},            5, 3, {100, 100}},
        {"another channel ends it",       {{1, 9, end_of_file_sector, 0, {}}, {1, 0, data_sector, 0, {}}}, 5, 1, {100}     },
        {"a neighbour's end is not ours",
         {{2, 0, end_of_file_sector, 0, {}}, {1, 0, end_of_file_sector, 0, {}}},
         5,                                                                                                   2,
         {100}                                                                                                             },
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.when);
        player film(c.sectors);
        film.block.channels = 1;
        film.block.records = c.records;
        EXPECT_EQ(film.play(), c.played);
        EXPECT_EQ(sent_signals(), c.signals);
        EXPECT_EQ(film.block.status, play_ended);
    }
}

TEST(RealTimePlay, StopsWhenTheGuestWantsIt) {
    player film(test_film());
    film.start();
    cdfm_play_sector();
    EXPECT_EQ(cdfm_setstat(film.file, SS_Abort), 0);
    EXPECT_EQ(film.block.status, play_ended);
    EXPECT_EQ(sent_signals(), vector<u32>{100});
    // With nothing playing, aborting still succeeds but sends no signal.
    EXPECT_EQ(cdfm_setstat(film.file, SS_Abort), 0);
    EXPECT_EQ(sent_signals(), vector<u32>{});

    film.start();
    EXPECT_EQ(cdfm_play.next_sector, 1u) << "it goes on where it was";
    cdfm_close(film.file);
    // Starting has set the status back to 0, and neither closing nor this call may write to the
    // control block any more.
    cdfm_play_sector();
    EXPECT_EQ(film.block.status, 0) << "nobody waits for a closed file";
    EXPECT_EQ(sent_signals(), vector<u32>{});
}

// Buffers that link in a circle, lie at the end of memory, have no size, or lie on the records themselves.
TEST(RealTimePlay, StandsWhateverTheGuestHasWritten) {
    player film(test_film());
    film.add_buffers(film.block.video, 1, 2, 4);
    film.add_buffers(film.block.data, 2, 1, 0);
    buffer_of(1).next = &buffer_of(0);
    // Four sectors of 2324 bytes need 9296, but 8192 are left below the top of memory, so the tail
    // of the fourth lands at address 0. When the circle returns here the buffer is still full: the
    // overrun is noted and the old bytes stay, or address 0 would hold a later number than 4.
    buffer_of(0).buffer = 0xFFE000;
    buffer_of(2).next = &buffer_of(2);
    EXPECT_EQ(film.play(), 255);
    EXPECT_EQ(buffer_of(0).errors, pcl_overrun);
    EXPECT_EQ(buffer_of(2).byte_count, 2048u);
    EXPECT_EQ(load<u8>(0), 4);

    for (const u32 address : {0xFFFFFFu, 0xFFFFFFFFu, control_block, lists}) {
        cdfm_set_pos(film.file, 0);
        cpu.a[0] = address;
        // These bytes make every field of the control block nonzero, links included. The result of
        // the start is not checked, as a refusal would do as well; play just has to be over after
        // 300 calls, more than the film's 255.
        for (u32 i = 0; i < 64; i++) store<u8>(address + i, static_cast<u8>(0x20 + i % 5));
        cdfm_setstat(film.file, SS_Play);
        for (int i = 0; i < 300; i++) cdfm_play_sector();
        EXPECT_FALSE(cdfm_play.playing);
    }
}

TEST(RealTimePlay, GoesOnFromASavedState) {
    player film(test_film());
    film.add_buffers(film.block.data, 2, 1, 100);
    film.start();
    for (int i = 0; i < 100; i++) cdfm_play_sector();
    save_stream state;
    cdfm_state_io(state);
    EXPECT_EQ(state.data.size(), 16u * 12 + 24);

    // The reset clears the driver but not guest memory, where the buffer record keeps its count.
    // The sectors from before and after the restoring therefore add up to all 64.
    cdfm_reset();
    state.reading = true;
    cdfm_state_io(state);
    EXPECT_EQ(cdfm_get_pos(film.file), 100u * 2048);
    while (cdfm_play.playing) cdfm_play_sector();
    EXPECT_EQ(buffer_of(0).byte_count, 64u * 2048);

    disc_open(""); // the state of another disc: its files are not there
    // The first reading has moved on through the stream, so the same bytes are read again from the
    // start.
    state.position = 0;
    cdfm_state_io(state);
    cdfm_play_sector();
    EXPECT_FALSE(cdfm_play.playing);
}
