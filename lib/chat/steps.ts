/** Something that an assistant did on the way to a reply. */
export type ChatActionStep = { id: string; name: string; status: string; output: string };

const SENDS = 'send_message';

/** The steps that are kept with a reply; none where they can't be read. */
export function parseStepsJson(text: string | null | undefined): ChatActionStep[] {
  try {
    const steps: unknown = JSON.parse(text || '[]');
    if (!Array.isArray(steps)) return [];
    return steps
      .filter((step) => step && typeof step === 'object')
      .map(({ id, name, status, output }, place) => ({
        id: `${place}-${id ?? ''}`,
        name: String(name ?? ''),
        status: String(status ?? ''),
        output: typeof output === 'string' ? output : '',
      }));
  } catch {
    return [];
  }
}

/** What the last step that spoke to the learner has said. */
export const getLatestSendMessageText = (steps: ChatActionStep[]) =>
  steps.findLast(({ name, output }) => name === SENDS && output)?.output ?? '';
