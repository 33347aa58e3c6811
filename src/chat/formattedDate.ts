import { formatTime, readDate } from '../core/dates';

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sept', 'Oct', 'Nov', 'Dec'];

export const pad = (value: number) => String(value).padStart(2, '0');

/** 09:07, with the day in front when it is not today: 05-Mar 09:07. */
export const formattedDate = (time: string, today = new Date().toDateString()) => {
  const date = readDate(time);
  if (Number.isNaN(date.getTime())) return '';
  const clock = formatTime(date);
  return date.toDateString() === today ? clock : `${pad(date.getDate())}-${MONTHS[date.getMonth()]} ${clock}`;
};
