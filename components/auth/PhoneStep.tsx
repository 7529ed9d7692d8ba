import { StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon, Spinner, Tap } from '@/components/ui';
import { validatePhone } from '@/lib/sign-in/phone';
import type { PhoneSignIn } from '@/lib/sign-in/use-phone-sign-in';
import { CheckCircle } from './CheckCircle';
import { LegalLink } from './LegalLink';
import { SignInLine } from './SignInLine';

type Props = {
  signIn: PhoneSignIn;
  /** Where the terms were not accepted on the way here. */
  asksConsent: boolean;
};

export function PhoneStep({ signIn, asksConsent }: Props) {
  const { phone, changePhone, consent, setConsent, busy, seconds, sendCode, error } = signIn;
  const disabled = !validatePhone(phone) || busy !== null || seconds > 0;
  return (
    <>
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
          readOnly={busy !== null}
          onChangeText={changePhone}
          onSubmitEditing={disabled ? undefined : sendCode}
          style={styles.field}
        />
        <View style={styles.country}>
          <Text style={styles.countryText}>+86</Text>
          <Icon name="chevron-down" size={16} color="#6b7280" />
        </View>
      </View>
      {asksConsent ? (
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
      ) : null}
      <SignInLine error={error} success={seconds > 58 && '验证码已发送'} />
      <Tap
        onPress={sendCode}
        disabled={disabled}
        label="下一步"
        style={[styles.send, disabled && styles.off]}
      >
        {busy ? (
          <Spinner color="#ffffff" />
        ) : (
          <Text style={styles.sendText}>{seconds ? `请等待 ${seconds}s 后重试` : '下一步'}</Text>
        )}
      </Tap>
    </>
  );
}

const styles = StyleSheet.create({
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
  send: {
    height: 58,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#000000',
  },
  off: { backgroundColor: '#9ca3af', opacity: 0.6 },
  sendText: { fontSize: 18, fontWeight: '600', color: '#ffffff' },
});
