export { HelpHome as default } from '@/components/help/HelpHome';
