/** A browser has no cache of its own for files: the address leads to the bytes in memory. */
export const keepInCache = async (answer: Response, _name: string) =>
  URL.createObjectURL(await answer.blob());
