import AVFoundation
import Capacitor
import UIKit

/// What the app uses of the barcode scanner plugin. The plugin's own code for iOS can't be built with
/// Swift packages.
class BarcodeScannerPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "BarcodeScannerPlugin"
    let jsName = "BarcodeScanner"
    let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "isSupported", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "requestPermissions", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "scan", returnType: CAPPluginReturnPromise)
    ]

    @objc func isSupported(_ call: CAPPluginCall) {
        call.resolve(["supported": AVCaptureDevice.default(for: .video) != nil])
    }

    @objc override func requestPermissions(_ call: CAPPluginCall) {
        AVCaptureDevice.requestAccess(for: .video) { granted in
            call.resolve(["camera": granted ? "granted" : "denied"])
        }
    }

    @objc func scan(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            let scanner = QrCodeViewController { text in
                if let text = text {
                    call.resolve(["barcodes": [["rawValue": text]]])
                } else {
                    call.reject("The scan ended without a code")
                }
            }
            self.bridge?.viewController?.present(scanner, animated: true)
        }
    }
}

/// The camera's picture over the whole screen, until it shows a QR code or is closed.
private class QrCodeViewController: UIViewController, AVCaptureMetadataOutputObjectsDelegate {
    private let session = AVCaptureSession()
    private lazy var picture = AVCaptureVideoPreviewLayer(session: session)
    private var onEnd: ((String?) -> Void)?

    init(onEnd: @escaping (String?) -> Void) {
        self.onEnd = onEnd
        super.init(nibName: nil, bundle: nil)
        modalPresentationStyle = .fullScreen
    }

    required init?(coder: NSCoder) {
        fatalError("Not made for storyboards")
    }

    override func viewDidLoad() {
        super.viewDidLoad()
        view.backgroundColor = .black
        picture.videoGravity = .resizeAspectFill
        view.layer.addSublayer(picture)

        let close = UIButton(type: .close, primaryAction: UIAction { [weak self] _ in self?.end(with: nil) })
        close.translatesAutoresizingMaskIntoConstraints = false
        view.addSubview(close)
        NSLayoutConstraint.activate([
            close.topAnchor.constraint(equalTo: view.safeAreaLayoutGuide.topAnchor, constant: 16),
            close.trailingAnchor.constraint(equalTo: view.safeAreaLayoutGuide.trailingAnchor, constant: -16)
        ])
    }

    override func viewDidLayoutSubviews() {
        super.viewDidLayoutSubviews()
        picture.frame = view.bounds
        turnPicture()
    }

    override func viewDidAppear(_ animated: Bool) {
        super.viewDidAppear(animated)
        let codes = AVCaptureMetadataOutput()
        guard let camera = AVCaptureDevice.default(for: .video),
              let input = try? AVCaptureDeviceInput(device: camera),
              session.canAddInput(input), session.canAddOutput(codes) else {
            end(with: nil)
            return
        }
        session.addInput(input)
        session.addOutput(codes)
        codes.setMetadataObjectsDelegate(self, queue: .main)
        codes.metadataObjectTypes = [.qr]
        turnPicture()
        // Starting blocks until the camera runs.
        DispatchQueue.global(qos: .userInitiated).async { [session] in session.startRunning() }
    }

    override func viewDidDisappear(_ animated: Bool) {
        super.viewDidDisappear(animated)
        DispatchQueue.global(qos: .userInitiated).async { [session] in session.stopRunning() }
    }

    func metadataOutput(_ output: AVCaptureMetadataOutput,
                        didOutput metadataObjects: [AVMetadataObject],
                        from connection: AVCaptureConnection) {
        let codes = metadataObjects.compactMap { $0 as? AVMetadataMachineReadableCodeObject }
        if let text = codes.first?.stringValue {
            end(with: text)
        }
    }

    /// The camera doesn't turn its picture with the screen. Both count the four sides alike.
    private func turnPicture() {
        guard let side = view.window?.windowScene?.interfaceOrientation, side != .unknown,
              let orientation = AVCaptureVideoOrientation(rawValue: side.rawValue) else { return }
        picture.connection?.videoOrientation = orientation
    }

    /// More codes may still arrive while the screen closes.
    private func end(with text: String?) {
        guard let onEnd = onEnd else { return }
        self.onEnd = nil
        dismiss(animated: true) { onEnd(text) }
    }
}
