// In local time, and with English months whatever the language.
const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Without a zone a time is local; a date alone would otherwise be read as one of Greenwich. */
export const readDate = (text?: string | null) => new Date(/^\d{4}-\d\d-\d\d$/.test(text ?? '') ? `${text}T00:00` : (text ?? ''));

/** What is no date has no text. */
const format = (write: (date: Date) => string) => (date: Date) => (Number.isNaN(date.getTime()) ? '' : write(date));

/** 14:03 */
export const formatTime = format((date) => `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`);

/** Mar 5, 2025 */
export const formatDay = format((date) => `${MONTHS[date.getMonth()]} ${date.getDate()}, ${date.getFullYear()}`);

/** Mar 5, 2025 14:03 */
export const formatDayTime = format((date) => `${formatDay(date)} ${formatTime(date)}`);

/** 2025-03-05 */
export const formatDate = format((date) => [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-'));

/** 05-03-2025 14:03 */
export const formatStart = format((date) => `${formatDate(date).split('-').reverse().join('-')} ${formatTime(date)}`);

/** 2025-03-05 14:03 */
export const formatNumbers = format((date) => `${formatDate(date)} ${formatTime(date)}`);

const dayInCapitals = (date: Date) => `${twoDigits(date.getDate())}-${MONTHS[date.getMonth()].toUpperCase()}-${date.getFullYear()}`;

/** 05-MAR-2025 14:03, or the time alone when it is today. */
export const formatStamp = format((date) =>
  date.toDateString() === new Date().toDateString() ? formatTime(date) : `${dayInCapitals(date)} ${formatTime(date)}`,
);

/** 05-MAR-2025_14-03, as a part of a file's name. */
export const formatFileStamp = format((date) => `${dayInCapitals(date)}_${formatTime(date).replace(':', '-')}`);

/** 05-03-2025 02:03, by a clock of twelve hours. */
export const formatShortHours = format((date) => {
  const [year, month, day] = formatDate(date).split('-');
  return `${day}-${month}-${year} ${twoDigits(date.getHours() % 12 || 12)}:${twoDigits(date.getMinutes())}`;
});
