#pragma once

struct Visit;

/// Begins what is counted by the day anew, pays and draws quests, moves the calendar on and drops old mails;
/// false: it is still the same day.
bool BeginDay(Visit& visit);
