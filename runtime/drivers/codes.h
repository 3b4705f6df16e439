// The status calls of the CD-i drivers, by the platform's own names: the code that I$GetStt and I$SetStt get in D1, and the
// function in D2.
#pragma once

enum device_code {
    SS_Play = 0x2D, // disc files
    SS_Seek = 0x30,
    SS_Abort = 0x31,
    SS_SM = 0x3B, // sound
    SS_SD = 0x3C,
    SC_Atten = 0x3D,
    SS_DM = 0x51, // picture
    SS_GC = 0x52,
    SS_DC = 0x56,
    SS_PT = 0x59,
};

enum soundmap_function { SM_Creat, SM_Out, SM_Off, SM_Close }; // of I$SetStt
enum soundmap_question { SM_Info, SM_Stat };                   // of I$GetStt
enum drawing_map_function { DM_Creat = 0, DM_Delet = 12 };
enum cursor_function { GC_Pos, GC_Show, GC_Hide, GC_Ptn, GC_Col, GC_Org, GC_Blnk };
enum pointer_function { PT_Coord, PT_SSig, PT_Relea, PT_Pos, PT_Mode };

enum display_function {
    DC_CrFCT, // field control tables: create, read, write, read and write one instruction, delete
    DC_RdFCT,
    DC_WrFCT,
    DC_RdFI,
    DC_WrFI,
    DC_DlFCT,
    DC_CrLCT, // line control tables
    DC_RdLCT,
    DC_WrLCT,
    DC_RdLI,
    DC_WrLI,
    DC_DlLCT,
    DC_FLnk, // a field table goes on at a line; so does a line
    DC_LLnk,
    DC_Exec,
    DC_Intl,
    DC_Nop,  // clears a block of lines
    DC_SSig, // asks for a signal
    DC_Relea,
    DC_SetCmp,
    DC_RdLRow = 27, // by rows instead of lines
    DC_WrLRow,
};

constexpr unsigned no_operation = 0x10000000; // what a new table is full of
