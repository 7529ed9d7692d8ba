import { StyleSheet, Text, View } from 'react-native';
import { Icon, Spinner, Tap } from '@/components/ui';
import { WayBack } from '@/lib/platform/way-back';
import { inGroups } from '@/lib/sign-in/phone';
import type { PhoneSignIn } from '@/lib/sign-in/use-phone-sign-in';
import { CodeBoxes } from './CodeBoxes';
import { SignInLine } from './SignInLine';

const WELCOME = { new: '注册成功，正在跳转...', known: '登录成功，正在跳转...' };

export function CodeStep({ signIn }: { signIn: PhoneSignIn }) {
  const { phone, code, changeCode, backToPhone, busy, seconds, sendCode, error, welcomed } = signIn;
  const mustWait = seconds > 0 || busy !== null;
  return (
    <>
      {welcomed ? null : <WayBack onBack={backToPhone} />}
      <Tap onPress={backToPhone} style={styles.change}>
        <Icon name="chevron-back" size={18} color="#374151" />
        <Text style={styles.changeText}>返回修改手机号</Text>
      </Tap>
      <View style={styles.sentTo}>
        <Text style={styles.sentText}>验证码已发送至</Text>
        <Text style={styles.sentPhone}>+86 {inGroups(phone)}</Text>
      </View>
      <CodeBoxes code={code} onChange={changeCode} />
      <Tap disabled={mustWait} onPress={sendCode} style={styles.resend}>
        <Text style={[styles.resendText, mustWait && styles.waiting]}>
          {seconds ? `重新发送 ${seconds}s` : busy === 'sending' ? '发送中...' : '重新发送'}
        </Text>
      </Tap>
      <SignInLine error={error} success={welcomed && WELCOME[welcomed]} />
      {busy === 'signing in' ? <Spinner /> : null}
    </>
  );
}

const styles = StyleSheet.create({
  change: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 2 },
  changeText: { fontSize: 15, color: '#374151' },
  sentTo: { marginVertical: 12, alignItems: 'center', gap: 6 },
  sentText: { fontSize: 15, color: '#6b7280' },
  sentPhone: { fontSize: 20, fontWeight: '600', color: '#111827' },
  resend: { opacity: 1, alignSelf: 'center', padding: 8 },
  resendText: { fontSize: 15, color: '#3b82f6' },
  waiting: { color: '#9ca3af' },
});
