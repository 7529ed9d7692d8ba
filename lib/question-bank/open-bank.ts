import type { QuestionBank } from '@/lib/api/question-banks';
import { openPath, openTab } from '@/lib/navigation';
import { recordQuestionBankOpened } from './last-opened';

export function openBank({ id, creator_nickname }: QuestionBank) {
  recordQuestionBankOpened(String(id));
  openPath('/question-bank/[id]', { id: String(id), creatorNickname: creator_nickname ?? '' });
}

/** Where everybody's public banks are. */
export const exploreBanks = () => openTab({ pathname: '/(tabs)/explore', params: { tab: 'practice' } });

export const openOwnBanks = () => openPath('/files', { kind: 'bank' });
