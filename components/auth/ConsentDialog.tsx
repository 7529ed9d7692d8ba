import { StyleSheet, Text, View } from 'react-native';
import { Overlay, Tap } from '@/components/ui';
import { LegalLink } from './LegalLink';

type Props = { visible: boolean; onAgree: () => void; onRefuse: () => void };

export const ConsentDialog = ({ visible, onAgree, onRefuse }: Props) => (
  <Overlay visible={visible} label="服务协议及隐私保护" onClose={onRefuse}>
    <View style={styles.middle}>
      <View style={styles.card}>
        <Text role="heading" style={styles.title}>
          服务协议及隐私保护
        </Text>
        <Text style={styles.body}>
          已阅读并同意
          <LegalLink page="terms" text="《用户协议》" style={styles.link} />与
          <LegalLink page="privacy" text="《隐私政策》" style={styles.link} />
        </Text>
        <View style={styles.buttons}>
          <Tap onPress={onRefuse} style={styles.button}>
            <Text style={styles.refuse}>不同意</Text>
          </Tap>
          <Tap onPress={onAgree} style={[styles.button, styles.second]}>
            <Text style={styles.agree}>同意</Text>
          </Tap>
        </View>
      </View>
    </View>
  </Overlay>
);

const hairline = { borderColor: '#d1d5db' };
const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32, pointerEvents: 'box-none' },
  card: { width: '100%', maxWidth: 320, borderRadius: 14, backgroundColor: '#ffffff' },
  title: { paddingTop: 22, fontSize: 17, fontWeight: '700', textAlign: 'center', color: '#111827' },
  body: { padding: 20, fontSize: 14, lineHeight: 22, textAlign: 'center', color: '#374151' },
  link: { color: '#007AFF' },
  buttons: { flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth, ...hairline },
  button: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center' },
  second: { borderLeftWidth: StyleSheet.hairlineWidth, ...hairline },
  refuse: { fontSize: 16, color: '#6b7280' },
  agree: { fontSize: 16, fontWeight: '700', color: '#007AFF' },
});
