// The video driver's part of a save state, and the text that shows its registers and tables.
#include <cstdio>

#include "runtime/drivers/video.h"
#include "runtime/drivers/video_state.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "runtime/machine/save_stream.h"

// A table's entries keep their memory, so that snapshots and their return allocate nothing.
void video_state_io(save_stream &stream) {
    for (fct &table : video_fct) {
        // The template argument picks out the fixed-size head; the entries, a vector with memory
        // of its own, go separately.
        save_stream_item<fct_head>(stream, table);
        save_stream_blob(stream, table.entries);
        // The entries number one more than the length, so a length of 4 needs at least 5 of them.
        // The dump's loop relies on this.
        if (table.in_use && table.length >= static_cast<i64>(table.entries.size())) stream.error = save_damaged;
    }
    for (lct &table : video_lct) {
        save_stream_item<lct_head>(stream, table);
        save_stream_blob(stream, table.entries);
        // Dividing rounds an incomplete row down and cannot overflow, as rows times 8 could: 20
        // entries hold 2 rows, so a claim of 3 is damaged.
        if (table.in_use && table.rows > static_cast<i64>(table.entries.size()) / lct_columns)
            stream.error = save_damaged;
    }
    // One item of 1384 bytes, the size that the static_assert beside video_state insists on;
    // reordering its fields changes the layout of saved states.
    save_stream_item(stream, video);
}

void video_dump_state() {
    std::FILE *file = host_open_file(saves_dir + "/video_state.txt", "wb");
    if (!file) return;
    const video_regs &regs = video.regs;
    const auto &[a, b] = regs.planes;
    std::fprintf(file, "exec fct A %d B %d  icm %06x tcr %06x porder %06x backdrop %x\n", video.exec_fct[0],
                 video.exec_fct[1], regs.icm, regs.tcr, regs.plane_order, regs.backdrop);
    std::fprintf(file, "transparent A %06x B %06x  mask A %06x B %06x\n", a.key, b.key, a.key_mask, b.key_mask);
    // Sixteen colours to a line: entries 0, 16 and 32 open one with the label, 15, 31 and 47 end
    // it.
    for (int i = 0; i < 256; i++)
        std::fprintf(file, "%s%06x%s", i % 16 ? " " : "clut ", regs.clut[i], i % 16 == 15 ? "\n" : "");
    for (int id = 1; id < static_cast<int>(std::size(video_fct)); id++) {
        const fct *table = table_in_use(video_fct, id);
        if (!table) continue;
        std::fprintf(file, "FCT %d plane %d len %d res %d -> lct %d line %d\n", id, table->plane, table->length,
                     table->resolution, table->linked_lct, table->linked_row);
        // The extra entry behind the length is not shown.
        for (int i = 0; i < table->length; i++) std::fprintf(file, "  %08x\n", table->entries[i]);
    }
    for (int id = 1; id < static_cast<int>(std::size(video_lct)); id++) {
        const lct *table = table_in_use(video_lct, id);
        if (!table) continue;
        std::fprintf(file, "LCT %d plane %d lines %d res %d\n", id, table->plane, table->rows, table->full_resolution);
        for (int row = 0; row < table->rows; row++) {
            std::fprintf(file, "  %3d:", row);
            // Rows lie one after another, so row 2, column 3 is entry 19.
            for (int column = 0; column < lct_columns; column++)
                std::fprintf(file, " %08x", table->entries[row * lct_columns + column]);
            std::fprintf(file, "\n");
        }
    }
    std::fclose(file);
}
