/** How an explanation leads to the sentence that a question was made from. */
export const CITED = '依据：';
