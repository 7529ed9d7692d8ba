import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { CodeStep } from '@/components/auth/CodeStep';
import { GoHome } from '@/components/auth/GoHome';
import { PhoneStep } from '@/components/auth/PhoneStep';
import { Icon, SmartKeyboardAvoidingView, Tap, useSafeAreaInsets } from '@/components/ui';
import { logger } from '@/lib/logger';
import { LANDING, leaveFor, leaveSignIn, startAt } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useTextParam } from '@/lib/route-params';
import { usePhoneSignIn } from '@/lib/sign-in/use-phone-sign-in';

export default function LoginScreen() {
  const person = usePerson();
  const { top, bottom } = useSafeAreaInsets();
  const [agreedBefore] = useState(useTextParam('termsAgreed') === '1');
  const returns = useTextParam('returns') === '1';
  const signIn = usePhoneSignIn(agreedBefore);
  const { step, busy, welcomed } = signIn;

  useEffect(() => logger.debug('[Auth] current page: login'), []);
  useEffect(() => {
    if (!welcomed) return;
    const goOn = () => (welcomed === 'new' ? openOnboarding(returns) : leaveSignIn(returns));
    const timer = setTimeout(goOn, 600);
    return () => clearTimeout(timer);
  }, [welcomed, returns]);

  if (person && !busy && !welcomed) return <GoHome returns={returns} />;
  return (
    <SmartKeyboardAvoidingView style={[styles.page, { paddingTop: top }]}>
      <View style={styles.bar}>
        {step === 'phone' ? (
          <Tap label="返回" onPress={() => leaveFor(LANDING)} style={styles.back}>
            <Icon name="chevron-back" size={24} color="#111827" />
          </Tap>
        ) : null}
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.scroll}>
        <View style={[styles.column, { paddingBottom: bottom + 24 }]}>
          {step === 'phone' ? (
            <PhoneStep signIn={signIn} asksConsent={!agreedBefore} />
          ) : (
            <CodeStep signIn={signIn} />
          )}
        </View>
      </ScrollView>
    </SmartKeyboardAvoidingView>
  );
}

const openOnboarding = (returns: boolean) =>
  returns ? router.replace({ pathname: '/onboarding', params: { returns: '1' } }) : startAt('/onboarding');

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#ffffff' },
  bar: { height: 56, justifyContent: 'center', paddingHorizontal: 12 },
  back: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  scroll: { flexGrow: 1, paddingHorizontal: 24 },
  column: { width: '100%', maxWidth: 400, alignSelf: 'center', gap: 16 },
});
