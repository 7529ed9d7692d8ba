import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import type { QuestionBank } from '@/lib/api/question-banks';
import type { Load } from '@/lib/load';
import { formatQuestionBankLastOpened } from '@/lib/question-bank/last-opened';
import type { LastBank } from '@/lib/question-bank/my-banks';
import { exploreBanks, openBank, openOwnBanks } from '@/lib/question-bank/open-bank';

type Props = { load: Load<QuestionBank[]>; last?: LastBank };

/** How much the learner has to practise with, and the bank to go on with. */
export function BanksOverview({ load: { data: banks, error }, last }: Props) {
  const questions = banks?.reduce((sum, { question_count = 0 }) => sum + question_count, 0) ?? 0;
  return (
    <LinearGradient
      colors={['#7EA3FF', '#6F8DFF', '#9588FF']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={styles.card}
    >
      <View style={styles.head}>
        <View style={styles.badge}>
          <Icon name="library" size={16} color="#ffffff" />
        </View>
        <Text role="heading" style={styles.title}>
          我的题库总览
        </Text>
        <Tap onPress={openOwnBanks} style={styles.manage}>
          <Text style={styles.text}>管理</Text>
          <Icon name="chevron-forward" size={14} color="#ffffff" />
        </Tap>
      </View>
      <View style={styles.totals}>
        <Total caption="题库" value={banks?.length} />
        <View style={styles.divider} />
        <Total caption="总题数" value={banks && questions} />
        <View style={styles.divider} />
        <Total caption="平均/库" value={banks && Math.round(questions / (banks.length || 1))} />
      </View>
      {error && !banks ? null : (
        <View style={!banks && styles.unseen}>
          {last ? (
            <Next
              label="继续刷题"
              title={last.bank.title}
              hint={[formatQuestionBankLastOpened(last.time), questionsIn(last.bank)]
                .filter(Boolean)
                .join(' · ')}
              icon="play"
              onPress={() => openBank(last.bank)}
            />
          ) : (
            <Next
              title="开始你的第一次刷题"
              hint="去发现页挑选感兴趣的题库"
              icon="compass"
              onPress={exploreBanks}
            />
          )}
        </View>
      )}
    </LinearGradient>
  );
}

const questionsIn = ({ question_count }: QuestionBank) => (question_count ? `${question_count} 题` : '');

const Total = ({ caption, value = '—' }: { caption: string; value?: number | string }) => (
  <View aria-label={`${caption} ${value}`} style={styles.total}>
    <Text style={styles.number}>{value}</Text>
    <Text style={styles.text}>{caption}</Text>
  </View>
);

type NextProps = { label?: string; title: string; hint: string; icon: IconName; onPress: () => void };

const Next = ({ label, title, hint, icon, onPress }: NextProps) => (
  <Tap onPress={onPress} style={styles.next}>
    <View style={styles.badge}>
      <Icon name={icon} size={16} color="#ffffff" />
    </View>
    <View style={styles.words}>
      {label ? <Text style={styles.text}>{label}</Text> : null}
      <Text numberOfLines={1} style={styles.nextTitle}>
        {title}
      </Text>
      <Text numberOfLines={1} style={styles.text}>
        {hint}
      </Text>
    </View>
    <Icon name="chevron-forward" size={18} color="#ffffff" />
  </Tap>
);

const PANE = 'rgba(255, 255, 255, 0.18)';

const styles = StyleSheet.create({
  card: { gap: 16, borderRadius: 18, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  badge: {
    width: 30,
    height: 30,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: PANE,
  },
  title: { flex: 1, fontSize: 16, fontWeight: '700', color: '#ffffff' },
  manage: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  text: { fontSize: 12, lineHeight: 17, color: '#ffffff' },
  totals: { flexDirection: 'row' },
  divider: { width: StyleSheet.hairlineWidth, backgroundColor: 'rgba(255, 255, 255, 0.5)' },
  total: { flex: 1, alignItems: 'center', gap: 2 },
  number: { fontSize: 24, fontWeight: '700', color: '#ffffff' },
  next: {
    minHeight: 76,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 14,
    padding: 12,
    backgroundColor: PANE,
  },
  words: { flex: 1 },
  nextTitle: { fontSize: 15, lineHeight: 21, fontWeight: '600', color: '#ffffff' },
  unseen: { opacity: 0, pointerEvents: 'none' },
});
