// A browser lacks nothing, and starts the app only with its page. The alarm needs the first touch of that, which may be the only one.
import './alarm';
