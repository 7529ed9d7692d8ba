/**
 * Starts from 0, so an empty list adds up to 0 instead of throwing.
 */
export const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0);
