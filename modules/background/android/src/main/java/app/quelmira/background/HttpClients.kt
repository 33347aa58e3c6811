package app.quelmira.background

import com.facebook.react.common.build.ReactBuildConfig
import com.facebook.react.modules.network.OkHttpClientFactory
import com.facebook.react.modules.network.OkHttpClientProvider
import okhttp3.ConnectionSpec
import okhttp3.RequestBody
import okio.BufferedSink

/**
 * When a connection breaks, the system's client sends again by itself what was on its way, and a message would be there twice. Of these
 * clients the app hears that there was no answer, and finds out what has become of it. They also keep nothing on the device.
 */
object HttpClients : OkHttpClientFactory {
  // The builder's cookies and missing time limits are what React Native and Expo rely on.
  override fun createNewNetworkModuleClient() = OkHttpClientProvider.createClientBuilder()
    // Without encryption there is only the bundler of a developer.
    .connectionSpecs(listOfNotNull(ConnectionSpec.MODERN_TLS, ConnectionSpec.CLEARTEXT.takeIf { ReactBuildConfig.DEBUG }))
    .addInterceptor { chain ->
      val request = chain.request()
      val once = request.body?.let { request.newBuilder().method(request.method, SentOnce(it)).build() }
      chain.proceed(once ?: request)
    }
    .addNetworkInterceptor { chain ->
      val request = chain.request()
      chain.proceed(request).also { (request.body as? SentOnce)?.isDirectedElsewhere = it.code in ELSEWHERE }
    }
    .build()
}

/** A server that answers so has not taken the request: it names another address, or wants a connection of its own. */
private val ELSEWHERE = setOf(307, 308, 421)

private class SentOnce(private val body: RequestBody) : RequestBody() {
  @Volatile
  var isDirectedElsewhere = false

  override fun contentType() = body.contentType()

  override fun contentLength() = body.contentLength()

  override fun writeTo(sink: BufferedSink) {
    isDirectedElsewhere = false
    body.writeTo(sink)
  }

  override fun isOneShot() = !isDirectedElsewhere
}
