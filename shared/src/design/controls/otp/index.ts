export { OTP_LENGTH, OtpInput } from './OtpInput';
