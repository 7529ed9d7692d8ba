import { MyBanks } from '@/components/question-bank/MyBanks';
import { IconButton, Screen } from '@/components/ui';
import { loadable } from '@/lib/api/loadable';
import { getRecentQuestionPracticeSessionsForUser } from '@/lib/api/practice-sessions';
import { beside, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { loadQuestionBankOpenedMap } from '@/lib/question-bank/last-opened';
import { allMyBanks, lastBank } from '@/lib/question-bank/my-banks';

const openedHere = loadable('banks opened here', loadQuestionBankOpenedMap);

export default function BankCenterV2Screen() {
  const sessions = useLoad(getRecentQuestionPracticeSessionsForUser.orThrow, { limit: 40 });
  const opened = useLoad(openedHere);
  const banks = beside(useLoad(allMyBanks), sessions, opened);
  return (
    <Screen
      title="题库中心"
      right={
        <IconButton
          icon="search-outline"
          label="搜索题库"
          onPress={() => openPath('/explore/market-search', { type: 'practice' })}
        />
      }
    >
      <MyBanks banks={banks} last={lastBank(banks.data ?? [], sessions.data ?? [], opened.data ?? {})} />
    </Screen>
  );
}
