/** The days and months of the creator's own calendar, as "2026-03-09" and "2026-03". */

const MONTHS_MAX = 240;

export const isMonth = (value: unknown): value is string =>
  typeof value === "string" && /^\d{4}-\d\d$/.test(value);

export const isDay = (value: unknown): value is string =>
  typeof value === "string" && /^\d{4}-\d\d-\d\d$/.test(value);

const inDigits = (number: number, digits: number): string => String(number).padStart(digits, "0");

/** The day that a time falls on here. */
export function localDay(time: string | number): string {
  const moment = new Date(time);
  const month = inDigits(moment.getMonth() + 1, 2);
  return `${inDigits(moment.getFullYear(), 4)}-${month}-${inDigits(moment.getDate(), 2)}`;
}

export const monthOf = (day: string): string => day.slice(0, 7);

function stepped(month: string, by: 1 | -1): string {
  const [year = 0, n = 0] = month.split("-").map(Number);
  const months = year * 12 + n - 1 + by;
  return `${inDigits(Math.floor(months / 12), 4)}-${inDigits((months % 12) + 1, 2)}`;
}

export const nextMonth = (month: string): string => stepped(month, 1);
const previousMonth = (month: string): string => stepped(month, -1);

/** The months from one up to the month before another, the oldest first. */
export function monthsBetween(from: string, to: string): string[] {
  const months: string[] = [];
  for (let month = previousMonth(to); month >= from; month = previousMonth(month)) {
    if (months.push(month) === MONTHS_MAX) break;
  }
  return months.reverse();
}
