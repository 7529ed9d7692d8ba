import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { CheckCircle } from '@/components/auth/CheckCircle';
import { CodeBoxes } from '@/components/auth/CodeBoxes';
import { GoHome } from '@/components/auth/GoHome';
import { LegalLink } from '@/components/auth/LegalLink';
import { Icon, SmartKeyboardAvoidingView, Spinner, Tap, useSafeAreaInsets } from '@/components/ui';
import { authApi } from '@/lib/api/account';
import { consumeAuthNotice } from '@/lib/api/session';
import { logger } from '@/lib/logger';
import { LANDING, leaveSignIn, startAt } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { store } from '@/lib/platform/store';
import { useTextParam } from '@/lib/route-params';
import { tracker } from '@/lib/tracking/tracker';

const PHONE = /^1[3-9]\d{9}$/;
const digitsOf = (text: string, most: number) => text.replace(/\D/g, '').slice(0, most);
const grouped = (phone: string) => phone.replace(/^(\d{3})(\d{4})(\d{4})$/, '$1 $2 $3');
const words = (error: unknown, otherwise: string) => (error instanceof Error && error.message) || otherwise;

export default function LoginScreen() {
  const person = usePerson();
  const { top, bottom } = useSafeAreaInsets();
  const [agreedBefore] = useState(useTextParam('termsAgreed') === '1');
  const returns = useTextParam('returns') === '1';
  const [step, setStep] = useState<'phone' | 'code'>('phone');
  const [phone, setPhone] = useState('');
  const [code, setCode] = useState('');
  const [consent, setConsent] = useState(agreedBefore);
  const [sending, setSending] = useState(false);
  const [signingIn, setSigningIn] = useState(false);
  const [signedInHere, setSignedInHere] = useState(false);
  const [countdown, setCountdown] = useState(0);
  const [errorLine, setErrorLine] = useState<string | null>(null);
  const [successLine, setSuccessLine] = useState<string | null>(null);

  useEffect(() => {
    logger.debug('[Auth] current page: login');
    let gone = false;
    consumeAuthNotice().then((notice) => {
      if (notice && !gone) setErrorLine(notice);
    });
    return () => {
      gone = true;
    };
  }, []);
  useEffect(() => {
    if (!countdown) return;
    const timer = setTimeout(() => setCountdown(countdown - 1), 1000);
    return () => clearTimeout(timer);
  }, [countdown]);
  useEffect(() => {
    if (!successLine) return;
    const timer = setTimeout(() => setSuccessLine(null), 2000);
    return () => clearTimeout(timer);
  }, [successLine]);

  const complaint = () => {
    if (!PHONE.test(phone)) return '请输入正确的手机号';
    return consent ? null : '请先同意用户协议和隐私政策';
  };

  async function sendCode() {
    if (countdown || sending) return;
    const wrong = complaint();
    setErrorLine(wrong);
    if (wrong) return;
    setSending(true);
    try {
      const reply = await authApi.sendCode({ phone });
      if (reply.success) {
        setStep('code');
        setCode('');
        setCountdown(60);
        setSuccessLine('验证码已发送');
      } else setErrorLine(reply.message || '发送失败');
    } catch (error) {
      setErrorLine(words(error, '发送失败，请稍后重试'));
    }
    setSending(false);
  }

  async function signIn(typed: string) {
    const wrong = complaint();
    setErrorLine(wrong);
    if (wrong) return;
    setSuccessLine(null);
    setSigningIn(true);
    setSignedInHere(true);
    try {
      const reply = await authApi.login({ phone, code: typed });
      if (reply.success && reply.access_token) {
        tracker.trackLogin('phone_sms', Boolean(reply.is_new_user));
        if (reply.is_new_user) tracker.trackRegister('phone_sms');
        tracker.flush();
        if (reply.is_new_user && reply.default_guide_course_id)
          await rememberGuideCourse(reply.default_guide_course_id);
        setSuccessLine(reply.is_new_user ? '注册成功，正在跳转...' : '登录成功，正在跳转...');
        setTimeout(() => (reply.is_new_user ? openOnboarding(returns) : leaveSignIn(returns)), 600);
      } else {
        setSignedInHere(false);
        setErrorLine(reply.message || '登录失败');
      }
    } catch (error) {
      setSignedInHere(false);
      setErrorLine(words(error, '登录失败，请稍后重试'));
    }
    setSigningIn(false);
  }

  const changeCode = (text: string) => {
    const typed = digitsOf(text, 6);
    setCode(typed);
    setErrorLine(null);
    if (typed.length === 6 && !signingIn && !sending) signIn(typed);
  };

  if (person && !signedInHere) return <GoHome returns={returns} />;
  return (
    <SmartKeyboardAvoidingView style={[styles.page, { paddingTop: top }]}>
      <View style={styles.bar}>
        {step === 'phone' ? (
          <Tap
            label="返回"
            onPress={() => (router.canGoBack() ? router.back() : router.replace(LANDING))}
            style={styles.back}
          >
            <Icon name="chevron-back" size={24} color="#111827" />
          </Tap>
        ) : null}
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.scroll}>
        {step === 'phone' ? (
          <View style={[styles.column, { paddingBottom: bottom + 24 }]}>
            <Text role="heading" style={styles.title}>
              手机号登录
            </Text>
            <View>
              <TextInput
                value={phone}
                aria-label="手机号"
                placeholder="请输入手机号"
                placeholderTextColor="#9ca3af"
                inputMode="numeric"
                autoComplete="tel"
                readOnly={sending}
                onChangeText={(text) => {
                  setPhone(digitsOf(text, 11));
                  setErrorLine(null);
                }}
                style={styles.field}
              />
              <View style={styles.country}>
                <Text style={styles.countryText}>+86</Text>
                <Icon name="chevron-down" size={16} color="#6b7280" />
              </View>
            </View>
            {agreedBefore ? null : (
              <Tap
                role="checkbox"
                label="同意服务协议、隐私政策"
                aria-checked={consent}
                onPress={() => setConsent(!consent)}
                style={styles.consent}
              >
                <CheckCircle on={consent} />
                <Text style={styles.consentText}>
                  已阅读并同意
                  <LegalLink page="terms" text="服务协议" style={styles.link} />、
                  <LegalLink page="privacy" text="隐私政策" style={styles.link} />
                </Text>
              </Tap>
            )}
            <Lines error={errorLine} success={successLine} />
            <SendButton {...{ sending, countdown }} ready={PHONE.test(phone)} onPress={sendCode} />
          </View>
        ) : (
          <View style={styles.column}>
            <Tap
              onPress={() => {
                setStep('phone');
                setCode('');
                setErrorLine(null);
              }}
              style={styles.change}
            >
              <Icon name="chevron-back" size={18} color="#374151" />
              <Text style={styles.changeText}>返回修改手机号</Text>
            </Tap>
            <View style={styles.sentTo}>
              <Text style={styles.sentText}>验证码已发送至</Text>
              <Text style={styles.sentPhone}>+86 {grouped(phone)}</Text>
            </View>
            <CodeBoxes code={code} onChange={changeCode} />
            <Tap disabled={countdown > 0 || sending} onPress={sendCode} style={styles.resend}>
              <Text style={[styles.resendText, (countdown > 0 || sending) && styles.waiting]}>
                {countdown ? `重新发送 ${countdown}s` : sending ? '发送中...' : '重新发送'}
              </Text>
            </Tap>
            <Lines error={errorLine} success={signedInHere ? successLine : null} />
            {signingIn ? <Spinner /> : null}
          </View>
        )}
      </ScrollView>
    </SmartKeyboardAvoidingView>
  );
}

const openOnboarding = (returns: boolean) =>
  returns
    ? router.replace({ pathname: '/(auth)/onboarding', params: { returns: '1' } })
    : startAt('/(auth)/onboarding');

/** The library later offers the new account's guide course once. */
const rememberGuideCourse = (id: number) =>
  store.setItem('pending_onboarding_guide_course_id', String(id)).catch(() => {});

const Lines = ({ error, success }: { error: string | null; success: string | null }) => (
  <>
    {error ? (
      <Text role="alert" style={styles.error}>
        {error}
      </Text>
    ) : null}
    {success ? (
      <Text role="status" style={styles.success}>
        {success}
      </Text>
    ) : null}
  </>
);

type SendProps = { sending: boolean; countdown: number; ready: boolean; onPress: () => void };

function SendButton({ sending, countdown, ready, onPress }: SendProps) {
  const disabled = !ready || sending || countdown > 0;
  return (
    <Tap onPress={onPress} disabled={disabled} label="下一步" style={[styles.send, disabled && styles.off]}>
      {sending ? (
        <Spinner color="#ffffff" />
      ) : (
        <Text style={styles.sendText}>{countdown ? `请等待 ${countdown}s 后重试` : '下一步'}</Text>
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#ffffff' },
  bar: { height: 56, justifyContent: 'center', paddingHorizontal: 12 },
  back: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  scroll: { flexGrow: 1, paddingHorizontal: 24 },
  column: { width: '100%', maxWidth: 400, alignSelf: 'center', gap: 16 },
  title: { marginBottom: 16, fontSize: 28, fontWeight: '700', textAlign: 'center', color: '#111827' },
  field: {
    height: 56,
    paddingLeft: 84,
    paddingRight: 16,
    borderRadius: 14,
    backgroundColor: '#f3f4f6',
    fontSize: 17,
    color: '#111827',
  },
  country: {
    position: 'absolute',
    left: 16,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    pointerEvents: 'none',
  },
  countryText: { fontSize: 17, color: '#111827' },
  consent: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  consentText: { fontSize: 13, color: '#6b7280' },
  link: { color: '#111827', textDecorationLine: 'underline' },
  error: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: '#dc2626' },
  success: { fontSize: 14, textAlign: 'center', color: '#16a34a' },
  send: {
    height: 58,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#000000',
  },
  off: { backgroundColor: '#9ca3af', opacity: 0.6 },
  sendText: { fontSize: 18, fontWeight: '600', color: '#ffffff' },
  change: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 2 },
  changeText: { fontSize: 15, color: '#374151' },
  sentTo: { marginVertical: 12, alignItems: 'center', gap: 6 },
  sentText: { fontSize: 15, color: '#6b7280' },
  sentPhone: { fontSize: 20, fontWeight: '600', color: '#111827' },
  resend: { alignSelf: 'center', padding: 8 },
  resendText: { fontSize: 15, color: '#3b82f6' },
  waiting: { color: '#9ca3af' },
});
