/** The courses of the app that a text names as "站内课程 ID 12", each once. */
export const courseIdsIn = (text: string | null | undefined) => [
  ...new Set(
    [...(text ?? '').matchAll(/站内课程\s*ID\s*[:：]?\s*(\d+)/g)]
      .map(([, id]) => Number(id))
      .filter((id) => id > 0),
  ),
];
