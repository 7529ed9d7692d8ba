import { LinearGradient } from 'expo-linear-gradient';
import { router, useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { CloseCircle } from '@/components/auth/CloseCircle';
import { Column, Icon, type IconName, Spinner, Tap, useSafeAreaInsets } from '@/components/ui';
import { onboardingApi } from '@/lib/api/account';
import { isLoggedIn } from '@/lib/api/session';
import { useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import { LANDING, leaveSignIn } from '@/lib/navigation';
import { type ExamCategory, isIoniconGlyphName, normalizeOnboardingConfig } from '@/lib/onboarding';
import { completeOnboarding } from '@/lib/onboarding-flag';
import { useWriter } from '@/lib/person';
import { confirm } from '@/lib/platform/dialog';
import { useTextParam } from '@/lib/route-params';
import { keepChoice } from '@/lib/start-choice';

export default function OnboardingScreen() {
  const navigation = useNavigation();
  const { top, bottom } = useSafeAreaInsets();
  const returns = useTextParam('returns') === '1';
  const reply = useLoad(onboardingApi.getConfig.orThrow, undefined, { once: true });
  const { examCategories } = normalizeOnboardingConfig(reply.data?.config);
  const learnerId = useWriter();
  const [picked, setPicked] = useState<string | null>(null);
  const [saving, setSaving] = useState(false);
  useEffect(() => logger.debug('[Auth] current page: onboarding'), []);

  async function start() {
    if (!picked) return;
    setSaving(true);
    try {
      await completeOnboarding();
      const label = examCategories.find(({ value }) => value === picked)?.label ?? picked;
      if (learnerId)
        await keepChoice(learnerId, {
          exam_category: picked,
          label,
          onboarding_time: new Date().toISOString(),
        });
    } catch (error) {
      logger.error('[onboarding] save failed', error);
    }
    setSaving(false);
    // Whoever didn't wait for it has gone on.
    if (navigation.isFocused()) leaveSignIn(returns);
  }

  async function skip() {
    if (!(await isLoggedIn())) return router.replace(LANDING);
    const sure = await confirm('跳过新手引导？', '暂时跳过新手引导，稍后可在设置中重新开启。', {
      no: '继续引导',
      yes: '跳过',
      destructive: true,
    });
    if (!sure) return;
    await completeOnboarding().catch(() => {});
    leaveSignIn(returns);
  }

  const disabled = !picked || saving;
  return (
    <LinearGradient
      colors={['#f9fbff', '#f0f5fc', '#e8f0fb']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={styles.page}
    >
      <ScrollView contentContainerStyle={[styles.body, { paddingTop: top + 56 }]}>
        <Column>
          <Text role="heading" style={styles.title}>
            你在准备什么？
          </Text>
          <Text style={styles.subtitle}>我们会为你推荐适合你的学习课程</Text>
          <View role="radiogroup" style={styles.chips}>
            {examCategories.map((category) => (
              <CategoryChip
                key={category.value}
                {...category}
                picked={category.value === picked}
                onPress={() => setPicked(category.value)}
              />
            ))}
          </View>
        </Column>
      </ScrollView>
      <View style={[styles.footer, { paddingBottom: bottom + 24 }]}>
        <Column>
          <Tap
            label="开始学习之旅"
            onPress={start}
            disabled={disabled}
            aria-busy={saving}
            style={[styles.start, disabled && styles.off]}
          >
            {saving ? (
              <Spinner color="#ffffff" />
            ) : (
              <>
                <Text style={styles.startText}>开始学习之旅</Text>
                <Icon name="rocket-outline" size={20} color="#ffffff" />
              </>
            )}
          </Tap>
        </Column>
      </View>
      <CloseCircle label="关闭新手引导" onPress={skip} />
    </LinearGradient>
  );
}

type ChipProps = ExamCategory & { picked: boolean; onPress: () => void };

const CategoryChip = ({ label, icon, picked, onPress }: ChipProps) => (
  <Tap
    role="radio"
    label={label}
    aria-checked={picked}
    onPress={onPress}
    style={[styles.chip, picked && styles.picked]}
  >
    {isIoniconGlyphName(icon) ? (
      <Icon name={icon.trim() as IconName} size={20} color={picked ? '#ffffff' : '#475569'} />
    ) : (
      <Text style={styles.emoji}>{icon}</Text>
    )}
    <Text style={[styles.label, picked && styles.pickedLabel]}>{label}</Text>
  </Tap>
);

const styles = StyleSheet.create({
  page: { flex: 1 },
  body: { paddingHorizontal: 24, paddingBottom: 120 },
  title: { fontSize: 26, fontWeight: '700', color: '#0f172a' },
  subtitle: { marginTop: 8, marginBottom: 24, fontSize: 15, color: '#64748b' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#e5e7eb',
    backgroundColor: '#ffffff',
  },
  picked: { borderColor: '#5B8DEE', backgroundColor: '#5B8DEE' },
  emoji: { fontSize: 18 },
  label: { flexShrink: 1, fontSize: 15, color: '#334155' },
  pickedLabel: { color: '#ffffff', fontWeight: '600' },
  footer: { position: 'absolute', left: 0, right: 0, bottom: 0, paddingHorizontal: 24, paddingTop: 16 },
  start: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 14,
    backgroundColor: '#5B8DEE',
    boxShadow: '0 6px 16px rgba(91, 141, 238, 0.35)',
  },
  off: { backgroundColor: 'rgba(91,141,238,0.35)', boxShadow: 'none' },
  startText: { fontSize: 17, fontWeight: '600', color: '#ffffff' },
});
