// The yearly holiday notices of the State Council, entered by hand. Deadlines roll past rest days only in a year that
// stands here as verified.

export type HolidayArrangement = {
  year: number
  /** True once the row has been compared with the notice; until then the whole row counts for nothing. */
  verified: boolean
  /** Every day off that the notice names, as dates of this year. */
  holidays: readonly string[]
  /** The Saturdays and Sundays on which the notice orders work. */
  workdays: readonly string[]
}

export const HOLIDAY_ARRANGEMENTS: readonly HolidayArrangement[] = []
