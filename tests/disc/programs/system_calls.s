| Uses the operating system as the game does, and tells what it answers. It takes the launcher's place, for only the first
| program can have a child: `worker`.

        .include "os9.inc"
        first_program system_calls
        .include "report.inc"
        variable buffer, 80
        variable event
        variable ticks

        .equ    Ev$Link, 0
        .equ    Ev$Wait, 4

start:  say     "-- a child and shared data"
        lea     shared(pc), a0
        moveq   #4, d0
        move.w  #0x8000, d1
        move.w  #0x1FF, d2
        os9_reports "data module", F$DatMod
        move.l  a1, a4
        move.l  #1234, (a4)
        moveq   #2, d6                  | twice, with other parameters
again:  lea     worker(pc), a0
        lea     parameters(pc), a1
        moveq   #0, d1
        move.l  d6, d2
        moveq   #3, d3
        os9_reports "fork", F$Fork
        report  "child", d0
        os9     F$Wait
        report  "ended", d0
        report  "with status", d1
        report  "shared number", (a4)
        subq.l  #1, d6
        bne     again

        say     "-- modules"
        lea     worker(pc), a0
        os9_reports "load", F$Load
        lea     worker(pc), a0
        os9_reports "link", F$Link
        os9_reports "unlink", F$UnLink
        moveq   #-1, d6
1:      addq.l  #1, d6
        lea     worker(pc), a0
        os9     F$UnLoad
        bcc.s   1b
        report  "links left", d6
        lea     worker(pc), a0
        os9_reports "link", F$Link

        say     "-- time"
        bsr     ticks_since
        moveq   #100, d0
        os9     F$Sleep
        bsr     ticks_since
        report  "slept for", d0

        lea     line_event(pc), a0
        moveq   #Ev$Link, d1
        os9_reports "line_event", F$Event
        move.l  d0, event(a6)
        bsr     next_picture            | one that has ended already
        bsr     next_picture
        bsr     ticks_since
        moveq   #60-1, d6
2:      bsr     next_picture
        dbra    d6, 2b
        bsr     ticks_since
        report  "60 pictures took", d0

        say     "-- signals"
        lea     caught(pc), a0
        os9     F$Icpt
        bsr     ticks_since
        moveq   #1, d1
        move.w  #500, d2
        moveq   #50, d3
        os9_reports "alarm", F$Alarm
        moveq   #0, d0
        os9     F$Sleep
        bsr     ticks_since
        report  "woken after", d0
        moveq   #1, d1
        os9     F$SigMask
        moveq   #0, d0
        move.w  #1, d1
        os9     F$Send
        moveq   #0, d0
        move.w  #2, d1
        os9     F$Send
        say     "two signals wait"
        moveq   #0, d1
        os9     F$SigMask
        say     "both are done"

        say     "-- files"
        lea     file(pc), a0
        moveq   #2, d0
        os9_reports "create", I$Create
        move.w  d0, d5
        lea     words(pc), a0
        moveq   #80, d1
        os9_reports "write", I$WritLn
        report  "bytes", d1
        move.w  d5, d0
        os9_reports "close", I$Close
        lea     file(pc), a0
        moveq   #1, d0
        os9_reports "open", I$Open
        move.w  d0, d5
        lea     buffer(a6), a0
        moveq   #80, d1
        os9_reports "read", I$Read
        moveq   #1, d0
        os9     I$WritLn
        move.w  d5, d0
        moveq   #1, d1
        os9_reports "read on", I$Read
        move.w  d5, d0
        os9     I$Close
        lea     file(pc), a0
        os9_reports "delete", I$Delete
        lea     file(pc), a0
        moveq   #1, d0
        os9_reports "open", I$Open

        say     "-- the end"
3:      moveq   #0, d0
        os9     F$Sleep
        bra.s   3b

| A signal's handler. For the first of two it lets the second one in.
caught: move.l  d1, d5
        report  "signal", d5
        cmp.w   #1, d5
        bne.s   4f
        moveq   #-1, d1
        os9     F$SigMask
4:      report  "end of signal", d5
        os9     F$RTE

next_picture:
        move.l  event(a6), d0
        moveq   #Ev$Wait, d1
        moveq   #1, d2
        moveq   #1, d3
        os9     F$Event
        rts

| D0: the ticks since it was asked last
ticks_since:
        os9     F$Time
        move.l  d3, d0
        sub.l   ticks(a6), d0
        move.l  d3, ticks(a6)
        rts

worker: .asciz  "worker"
shared: .asciz  "shared"
line_event:
        .asciz  "line_event"
file:   .asciz  "/nvr/Words"
words:  .ascii  "Words to keep"
        .byte   13
parameters:
        .ascii  "ABC"
        program_end
