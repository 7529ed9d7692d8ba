/** How an explanation leads to the sentence that a question was made from. */
export const CITED = '依据：';
export const IN_OWN_WORDS = '答出要点即可，不必与参考答案一字不差。';

/** The explanation of a question that was made from a text says nothing more than that text. */
export const isMade = (explanation: string) =>
  explanation.includes(CITED) || explanation.includes(IN_OWN_WORDS);
