import { router, useIsFocused } from 'expo-router';
import { useDeferredValue, useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { CheckCircle } from '@/components/auth/CheckCircle';
import { CloseCircle } from '@/components/auth/CloseCircle';
import { ConsentDialog } from '@/components/auth/ConsentDialog';
import { GoHome } from '@/components/auth/GoHome';
import { LegalLink } from '@/components/auth/LegalLink';
import { MarqueeRow } from '@/components/auth/MarqueeRow';
import { WavingHandHero } from '@/components/auth/WavingHandHero';
import { Tap, useSafeAreaInsets, useScreenSize } from '@/components/ui';
import { logger } from '@/lib/logger';
import { HOME, startAt } from '@/lib/navigation';
import { usePerson } from '@/lib/person';

const MARQUEES = [
  {
    speed: 38000,
    items: ['收集资讯', '生成学习计划', '做题与讲解', '获取新知识', '处理文档', 'AI 对话陪学'],
  },
  { speed: 42000, items: ['闪卡制作', '练习题生成', '思维导图', '整理知识库', '追踪学习', '难点拆解'] },
  { speed: 35000, items: ['复习提醒', '学习日历', '知识沉淀', '学习报告', '语音朗读', '笔记整理'] },
];

const lookAround = () => startAt(HOME);
const signIn = () => router.push({ pathname: '/login', params: { termsAgreed: '1' } });

export default function NoLoginPage() {
  const signedIn = Boolean(usePerson());
  const { top, bottom } = useSafeAreaInsets();
  const { width, height } = useScreenSize();
  const [consent, setConsent] = useState(false);
  const isInFront = useIsFocused();
  const [dialogVisible, setDialogVisible] = useState(false);
  // The words drift in once the buttons can be pressed.
  const marquees = useDeferredValue(MARQUEES, []);
  useEffect(() => logger.debug('[Auth] current page: nologin'), []);

  if (signedIn) return <GoHome />;
  const below = bottom + height * 0.1;
  return (
    <View style={styles.page}>
      <View style={[styles.content, { paddingTop: top + 96, paddingBottom: below + 308 }]}>
        <View style={styles.middle}>
          <WavingHandHero />
          <Text role="heading" style={[styles.slogan, { fontSize: Math.min(27, width / 12) }]}>
            翎学，助你拿下每场考试
          </Text>
          <View style={styles.marquees}>
            {marquees.map((row) => (
              <MarqueeRow key={row.speed} {...row} />
            ))}
          </View>
        </View>
      </View>

      <View style={[styles.bottom, { bottom: below }]}>
        <Tap
          label="手机号登录"
          onPress={() => (consent ? signIn() : setDialogVisible(true))}
          style={styles.signIn}
        >
          <View style={styles.slot}>
            <Image source={require('@/assets/icons/phone.png')} tintColor="#ffffff" style={styles.phone} />
          </View>
          <Text style={styles.signInText}>手机号登录</Text>
          <View style={styles.slot} />
        </Tap>
        <View style={styles.consent}>
          <Tap
            role="checkbox"
            label="同意隐私政策与用户协议"
            aria-checked={consent}
            onPress={() => setConsent(!consent)}
          >
            <CheckCircle on={consent} />
          </Tap>
          <Text style={styles.consentText}>
            我已阅读并同意
            <LegalLink page="privacy" text="《隐私政策》" style={styles.link} />与
            <LegalLink page="terms" text="《用户协议》" style={styles.link} />
          </Text>
        </View>
        <Tap label="等会登录，先看看" onPress={lookAround} style={styles.guest}>
          <Text style={styles.guestText}>等会登录，先看看 </Text>
        </Tap>
      </View>

      <CloseCircle label="关闭" onPress={lookAround} />
      <ConsentDialog
        // It waits while a page that one of its links has opened is in front.
        visible={dialogVisible && isInFront}
        onRefuse={() => setDialogVisible(false)}
        onAgree={() => {
          setConsent(true);
          setDialogVisible(false);
          signIn();
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#ffffff', overflow: 'hidden' },
  content: { flex: 1 },
  middle: { maxHeight: '100%', marginVertical: 'auto', alignItems: 'center' },
  slogan: { marginBottom: 12, fontWeight: '700', textAlign: 'center', color: '#1e1b4b' },
  // A row that a low phone has no room for wraps out of sight.
  marquees: {
    width: '100%',
    height: 124,
    flexShrink: 1,
    flexWrap: 'wrap',
    alignContent: 'flex-start',
    gap: 8,
    overflow: 'hidden',
  },
  bottom: {
    position: 'absolute',
    width: '100%',
    maxWidth: 448,
    alignSelf: 'center',
    paddingTop: 22,
    paddingHorizontal: 24,
    backgroundColor: '#ffffff',
  },
  signIn: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#000000',
  },
  slot: { width: 32 },
  phone: { width: 24, height: 24 },
  signInText: { fontSize: 17, fontWeight: '700', textAlign: 'center', color: '#ffffff' },
  consent: {
    marginTop: 14,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
  consentText: { fontSize: 13, color: '#64748b' },
  link: { color: '#1e293b', textDecorationLine: 'underline' },
  guest: { marginTop: 14, alignSelf: 'center' },
  guestText: { fontSize: 14, color: '#64748b' },
});
